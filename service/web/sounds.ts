import { Dice } from '../world/dice'

const RATE = 11_025
const BEAT = 0.25
const BEATS = 32
const HEADER = 44
/** Steps above the ground note that sound well in any order. */
const SCALE = [0, 2, 4, 7, 9, 12, 14, 16]
const GROUND = 392
const CHORDS = [0, 9, 5, 7]

const pitch = (steps: number) => GROUND * 2 ** (steps / 12)

/** A small music box that plays round and round: the same tune for the same seed, as a WAV file. */
export function playTune(seed: string): Uint8Array<ArrayBuffer> {
  const dice = new Dice(`tune ${seed}`)
  const length = RATE * BEAT * BEATS
  const wave = new Float32Array(length)
  const strike = (beat: number, frequency: number, loudness: number, seconds: number) => {
    const start = beat * BEAT * RATE
    for (let at = 0; at < seconds * RATE; at++) {
      const time = at / RATE
      const tone = Math.sin(2 * Math.PI * frequency * time) + 0.3 * Math.sin(4 * Math.PI * frequency * time)
      // What rings on past the end is heard at the beginning.
      wave[(start + at) % length] += tone * loudness * Math.exp(-4 * (time / seconds)) * Math.min(1, time * 200)
    }
  }
  let step = dice.between(2, 5)
  for (let beat = 0; beat < BEATS; beat++) {
    const chord = CHORDS[Math.floor((beat / BEATS) * CHORDS.length)]
    if (beat % 4 === 0) strike(beat, pitch(chord - 12), 0.24, 1.2)
    if (beat % 2 && dice.chance(0.4)) continue
    step = Math.min(Math.max(step + dice.between(-2, 2), 0), SCALE.length - 1)
    strike(beat, pitch(SCALE[step]), 0.2, 0.7)
  }

  const file = new Uint8Array(HEADER + length)
  const header = new DataView(file.buffer)
  const write = (at: number, text: string) =>
    [...text].forEach((letter, index) => header.setUint8(at + index, letter.charCodeAt(0)))
  write(0, 'RIFF')
  header.setUint32(4, HEADER - 8 + length, true)
  write(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, RATE, true)
  header.setUint32(28, RATE, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true)
  write(36, 'data')
  header.setUint32(40, length, true)
  wave.forEach((value, at) => (file[HEADER + at] = 128 + Math.max(-1, Math.min(1, value)) * 127))
  return file
}
