import { reactive } from 'vue'
import { useLife } from '@/composables/page/life'
import { CELLS } from '@/domain/campaigns/nine-grid'

const STEP = 200

/** The light that runs around the ring until it is told where to stop. */
export function useRunningLight() {
  const life = useLife()
  const state = reactive({
    /** The lit cell, from 0. */
    indexSelect: 0,
    /** 0 until it is known where the light stops; then that cell's place, counted from 1. */
    prizeIndex: 0,
    isRunning: false,
  })
  let stopSteps = () => {}
  let arrive = () => {}
  /** Steps until it has been everywhere once more. */
  let round = Infinity

  function end(): void {
    stopSteps()
    state.isRunning = false
    round = Infinity
  }
  function step(): void {
    state.indexSelect = (state.indexSelect + 1) % CELLS
    round--
    if (round > 0 && state.prizeIndex !== state.indexSelect + 1) return
    end()
    arrive()
  }

  return {
    state,
    start(): void {
      state.isRunning = true
      state.prizeIndex = 0
      stopSteps = life.every(STEP, step)
    },
    /** Lets it run on to a cell. For -1, a prize without a cell, it goes around once more. */
    stopAt(place: number): Promise<void> {
      if (place < 0) round = CELLS
      state.prizeIndex = place + 1
      return new Promise((resolve) => (arrive = resolve))
    },
    /** Ends it where it is. */
    end,
  }
}
