import {type ComponentType, useEffect, useState} from 'react'

type ViewFile<Props> = {View?: ComponentType<Props>; arrive(): Promise<void>}

function Loaded<Props extends object>({file, props}: {file: ViewFile<Props>; props: Props}) {
  const [View, setView] = useState(() => file.View)
  useEffect(() => {
    const fail = (failure: unknown) =>
      setView(() => {
        throw failure // into the error screen, whose button loads everything anew
      })
    // Asked also of a file that is here: it may have arrived between the drawing and this effect.
    file.arrive().then(() => setView(() => file.View), fail)
  }, [file])
  return View ? <View {...props} /> : null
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
  const prepare = () => file.arrive().catch(() => undefined)
  return Object.assign((props: Props) => <Loaded file={file} props={props} />, {prepare})
}
