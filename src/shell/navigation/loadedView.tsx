import {type ComponentType, useState} from 'react'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {MissingScreen} from './MissingScreen'

type ViewFile<Props> = {View?: ComponentType<Props>; arrive(): Promise<ComponentType<Props>>}

/** What is rendered until the file is here. */
type Missing = typeof MissingScreen

function Loaded<Props extends object>({file, props, Missing}: {file: ViewFile<Props>; props: Props; Missing?: Missing}) {
  const [View, setView] = useState(() => file.View)
  const [ask] = useState(() => async () => {
    const arrived = await file.arrive()
    setView(() => arrived)
    return arrived
  })
  return View ? <View {...props} /> : <Arriving ask={ask} Missing={Missing} />
}

function Arriving({ask, Missing}: {ask: () => Promise<object>; Missing?: Missing}) {
  const {answer, retry} = useAsyncData(ask)
  return Missing ? <Missing hasFailed={answer === null} onRetry={retry} /> : null
}

/**
 * A view in a file of its own, which a browser fetches when the view is first rendered, or before that by `prepare`.
 * A file that cannot be fetched is asked for again by itself, and everything else lives on meanwhile.
 * The toolkit's own suspending views would stay hidden for another 0.3 s after their file has arrived.
 */
export function loadedView<Props extends object>(load: () => Promise<ComponentType<Props>>, Missing?: Missing) {
  const file: ViewFile<Props> = {
    async arrive() {
      file.View ??= await load()
      return file.View
    },
  }
  // What fails to arrive early is asked for again when it is rendered.
  const prepare = async () => void (await file.arrive().catch(() => undefined))
  return Object.assign((props: Props) => <Loaded file={file} props={props} Missing={Missing} />, {prepare})
}

/** The same for a whole screen, or a tree of them: its place shows that it is still to come. */
export const loadedScreen = <Props extends object>(load: () => Promise<ComponentType<Props>>) => loadedView(load, MissingScreen)
