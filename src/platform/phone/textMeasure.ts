import type {MeasuredText, TextToMeasure} from './contract'

export type Measurement = TextToMeasure & {id: number; done(result: MeasuredText): void}

let waiting: Measurement[] = []
let render: ((texts: Measurement[]) => void) | undefined
let lastId = 0

const show = (texts: Measurement[]) => {
  waiting = texts
  render?.(texts)
}

/** React Native can only measure rendered text: `TextRuler` renders it and calls `done` with the result. */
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
  render = cb
  cb(waiting)
  return () => {
    render = undefined
  }
}
