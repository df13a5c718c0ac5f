/** What every part of the world may ask for; tests set both. */
export interface Env {
  now: () => number
  random: () => number
}
