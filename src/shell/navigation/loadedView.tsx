import {type ComponentType, useState} from 'react'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {MissingScreen} from './MissingScreen'

type ViewFile<Props> = {View?: ComponentType<Props>; fetchView(): Promise<ComponentType<Props>>}

/** Rendered until the file has loaded. */
type Fallback = typeof MissingScreen

function Loaded<Props extends object>({file, props, Fallback}: {file: ViewFile<Props>; props: Props; Fallback?: Fallback}) {
  const [View, setView] = useState(() => file.View)
  const [request] = useState(() => async () => {
    const loaded = await file.fetchView()
    setView(() => loaded)
    return loaded
  })
  return View ? <View {...props} /> : <Loading request={request} Fallback={Fallback} />
}

function Loading({request, Fallback}: {request: () => Promise<object>; Fallback?: Fallback}) {
  const {data, retry} = useAsyncData(request)
  return Fallback ? <Fallback hasFailed={data === null} onRetry={retry} /> : null
}

/**
 * Lazy-loads a component when it is first rendered, or earlier with `prepare`. A failed load is retried automatically.
 * `React.lazy` is not used because Suspense would keep the fallback for up to 0.3 s after the file has loaded.
 */
export function loadedView<Props extends object>(load: () => Promise<ComponentType<Props>>, Fallback?: Fallback) {
  const file: ViewFile<Props> = {
    async fetchView() {
      file.View ??= await load()
      return file.View
    },
  }
  // If preloading fails, rendering the component retries it.
  const prepare = async () => void (await file.fetchView().catch(() => undefined))
  return Object.assign((props: Props) => <Loaded file={file} props={props} Fallback={Fallback} />, {prepare})
}

/** Lazy-loads a screen or navigator, with a spinner or an error as fallback. */
export const loadedScreen = <Props extends object>(load: () => Promise<ComponentType<Props>>) => loadedView(load, MissingScreen)
