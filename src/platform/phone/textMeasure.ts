import type {MeasuredText, TextToMeasure} from './contract'

export type Measurement = TextToMeasure & {id: number; done(result: MeasuredText): void}

let waiting: Measurement[] = []
let draw: ((texts: Measurement[]) => void) | undefined
let lastId = 0

const show = (texts: Measurement[]) => {
  waiting = texts
  draw?.(texts)
}

/** A text can only be measured by drawing it: `TextRuler` does, and hands back what came out. */
export const measureText = (text: TextToMeasure) =>
  new Promise<MeasuredText>(resolve => {
    const id = ++lastId
    const done = (result: MeasuredText) => {
      show(waiting.filter(other => other.id !== id))
      resolve(result)
    }
    show([...waiting, {...text, id, done}])
  })

export function onMeasurements(cb: (texts: Measurement[]) => void) {
  draw = cb
  cb(waiting)
  return () => {
    draw = undefined
  }
}
