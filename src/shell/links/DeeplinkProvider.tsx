import {type ReactNode, useEffect, useMemo} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {DeeplinkContext, type Deeplinks} from '#/navigation/links/contexts'
import {clearDeeplink, saveDeepLink, usePendingLink} from '#/navigation/links/pendingLink'
import {type Shared, shareDeeplink} from '#/navigation/links/shareDeeplink'
import {receiveServiceLinks} from './receiveLinks'

/** Receives links from the link service, and provides the pending one to the screens. */
export function DeeplinkProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const link = usePendingLink()

  useEffect(() => {
    const stop = dispatch(receiveServiceLinks())
    return () => {
      stop()
      clearDeeplink()
    }
  }, [dispatch])

  const value = useMemo<Deeplinks>(
    () => ({
      clearDeeplink,
      saveDeepLink: ({deeplinkPath}) => dispatch(saveDeepLink({deeplinkPath, isFromApp: true})),
      shareDeeplink: (shared: Shared, isInFront?: () => boolean) => dispatch(shareDeeplink(shared, isInFront)),
      ...(link ?? {route: null}),
    }),
    [dispatch, link],
  )
  return <DeeplinkContext value={value}>{children}</DeeplinkContext>
}
