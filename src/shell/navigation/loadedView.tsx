import {type ComponentType, useEffect, useState} from 'react'

type ViewFile<Props> = {View?: ComponentType<Props>; arrive(): Promise<void>}

function Loaded<Props extends object>({file, props}: {file: ViewFile<Props>; props: Props}) {
  const [, redraw] = useState({})
  useEffect(() => {
    if (file.View) return
    const fail = (failure: unknown) =>
      redraw(() => {
        throw failure // into the error screen, whose button loads everything anew
      })
    file.arrive().then(() => redraw({}), fail)
  }, [file])
  return file.View ? <file.View {...props} /> : null
}

/**
 * A view in a file of its own, which a browser fetches when the view is first drawn, or before that by `prepare`.
 * The toolkit's own suspending views would stay hidden for another 0.3 s after their file has arrived.
 */
export function loadedView<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const file: ViewFile<Props> = {
    async arrive() {
      file.View ??= await load()
    },
  }
  // What fails to arrive early is asked for again when it is drawn.
  const prepare = () => void file.arrive().catch(() => undefined)
  return Object.assign((props: Props) => <Loaded file={file} props={props} />, {prepare})
}
