import { useLife, type LifeOptions } from '@/composables/page/life'

/** Of several questions in a row only the last one counts: answers to the earlier ones never arrive. */
export function useLatest(options?: LifeOptions) {
  const life = useLife(options)
  let current = 0

  return <T>(asked: Promise<T>): Promise<T> => {
    const mine = ++current
    return new Promise((resolve, reject) => {
      life.keep(asked).then(
        (answer) => void (mine === current && resolve(answer)),
        (failure) => void (mine === current && reject(failure)),
      )
    })
  }
}
