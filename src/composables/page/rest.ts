import { isCovered } from '@/kit/covered'
import { usePage } from '@/kit/page-hooks'
import { useLife } from './life'

const touches = ['pointerdown', 'keydown', 'scroll'] as const

/** Gives the way to run something once the person has looked at the open page for so long without touching anything. */
export function useRest(ms: number) {
  const page = usePage()
  const life = useLife()

  return (work: () => void): void => {
    let stop = () => {}
    const wait = () => {
      stop()
      stop = life.after(ms, () => (isCovered(page) ? wait() : end()))
    }
    const forget = life.own(() => touches.forEach((touch) => removeEventListener(touch, wait, true)))
    const end = () => {
      forget()
      work()
    }
    for (const touch of touches) addEventListener(touch, wait, { capture: true, passive: true })
    wait()
  }
}
