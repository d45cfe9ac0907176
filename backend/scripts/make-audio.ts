import {writeFileSync} from 'node:fs'
import {fileURLToPath} from 'node:url'
import {Mp3Encoder} from '@breezystack/lamejs'

// Generates `assets/clips.bin`, the fourteen short clips from which the server assembles episodes. Run it with `npx tsx`.

const RATE = 16_000
const FRAMES = 278
const FRAME_BYTES = 108
const SAMPLES = FRAMES * 576
/** The encoder adds this many silent samples at the start, so the same number must be silent at the end. */
const ENCODER_DELAY = 1105
const PENTATONIC = [0, 2, 4, 7, 9, 12, 14, 16, 19, 21]

/** One step of the scale for each beat; a dot is a rest. */
const melodies = [
  '4.32.3.10',
  '2.4.54.20',
  '012.4.3.2',
  '5.42.1.20',
  '23.5.43.2',
  '4.5.64.32',
  '0.24.32.0',
  '7.5.45.32',
  '3.20.1.32',
  '42.3.5.42',
  '2.5.4.310',
  '54.2.4.10',
]

const pitch = (key: number, semitones: number) => 147 * 2 ** ((((key * 7) % 12) - 5 + semitones) / 12)

type Sound = {at: number; length: number; wave(seconds: number): number}

/** A marimba-like tone: overtones decay faster than the fundamental. */
const mallet = (at: number, hertz: number, loudness: number): Sound => ({
  at,
  length: 3.2,
  wave(t) {
    const turn = 2 * Math.PI * hertz * t
    const tone = Math.sin(turn) * Math.exp(-t * 1.9) + 0.32 * Math.sin(2 * turn) * Math.exp(-t * 3.4) + 0.1 * Math.sin(4 * turn) * Math.exp(-t * 9)
    return loudness * tone * Math.min(1, t / 0.012)
  },
})

/** A soft background chord of two slightly detuned sine waves. */
const pad = (hertz: number, loudness: number, length: number): Sound => ({
  at: 0,
  length,
  wave(t) {
    const swell = Math.sin((Math.PI * t) / length) ** 1.4
    return loudness * swell * (Math.sin(2 * Math.PI * hertz * t) + Math.sin(2 * Math.PI * hertz * 1.0035 * t) + 0.25 * Math.sin(4 * Math.PI * hertz * t))
  },
})

const bell = (at: number): Sound => ({
  at,
  length: 3.6,
  wave(t) {
    const partials = [
      [1, 1, 1.3],
      [2.01, 0.4, 2.2],
      [2.99, 0.22, 3.4],
      [4.16, 0.1, 5.5],
    ] as const
    const tone = partials.reduce((sum, [ratio, part, decay]) => sum + part * Math.sin(2 * Math.PI * 587.3 * ratio * t) * Math.exp(-t * decay), 0)
    return 0.3 * tone * Math.min(1, t / 0.006)
  },
})

function compose(key: number, melody: string, bells: number): Float32Array {
  const start = bells ? 1.7 + bells * 0.5 : 0.15
  const beat = (7.3 - start) / melody.length
  const notes = [...melody].flatMap((step, index) => {
    if (step === '.') return []
    const hertz = pitch(key, PENTATONIC[Number(step)] ?? 0) * 2
    return [mallet(start + index * beat, hertz, index % 3 ? 0.2 : 0.26)]
  })
  const ground = [pad(pitch(key, 0), 0.055, 9.6), pad(pitch(key, 7), 0.04, 9.6), pad(pitch(key, 16), 0.018, 9.6)]
  const rings = Array.from({length: bells}, (_, index) => bell(0.1 + index * 0.75))
  return finish(mix([...ground, ...notes, ...rings]))
}

function mix(sounds: Sound[]): Float32Array {
  const samples = new Float32Array(SAMPLES)
  for (const {at, length, wave} of sounds) {
    const first = Math.round(at * RATE)
    const last = Math.min(SAMPLES, first + Math.round(length * RATE))
    for (let index = first; index < last; index++) samples[index] = (samples[index] ?? 0) + wave((index - first) / RATE)
  }
  return samples
}

/** Adds reverb, normalizes the volume, and fades both ends to silence, where clips are joined. */
function finish(dry: Float32Array): Float32Array {
  const wet = Float32Array.from(dry)
  for (const [delay, amount] of [
    [0.0297, 0.3],
    [0.0419, 0.27],
    [0.0733, 0.22],
    [0.1171, 0.18],
  ] as const) {
    const offset = Math.round(delay * RATE)
    const echo = new Float32Array(SAMPLES)
    for (let index = offset; index < SAMPLES; index++) echo[index] = ((dry[index - offset] ?? 0) + (echo[index - offset] ?? 0)) * amount
    for (let index = 0; index < SAMPLES; index++) wet[index] = (wet[index] ?? 0) + (echo[index] ?? 0) * 0.5
  }
  const loudness = Math.sqrt(wet.reduce((sum, sample) => sum + sample * sample, 0) / SAMPLES)
  const end = SAMPLES - ENCODER_DELAY - 400
  return wet.map((sample, index) => {
    const fade = Math.min(1, index / 800, Math.max(0, (end - index) / (1.1 * RATE)))
    return (sample * 0.1 * fade ** 1.5) / loudness
  })
}

/** A new encoder for each clip, so that no frame depends on another clip. */
function encode(samples: Float32Array): Buffer {
  const encoder = new Mp3Encoder(1, RATE, 24)
  const whole = Int16Array.from(samples, sample => Math.round(Math.max(-1, Math.min(1, sample)) * 32_767))
  const bytes = Buffer.concat([encoder.encodeBuffer(whole), encoder.flush()].map(part => Buffer.from(part)))
  return bytes.subarray(0, FRAMES * FRAME_BYTES)
}

const clips = [...melodies.map((melody, key) => compose(key, melody, 0)), compose(2, '2.4.32.0', 1), compose(9, '4.5.42.0', 2)].map(encode)
const file = fileURLToPath(new URL('../assets/clips.bin', import.meta.url))
writeFileSync(file, Buffer.concat(clips))
console.log(`${clips.length} clips of ${clips[0]?.length} bytes: ${file}`)
