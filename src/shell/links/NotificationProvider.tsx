import {type ReactNode, useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {receiveSystemLinks} from './receiveLinks'

/** Receives links from the operating system, such as from a press on the playback notification. */
export function NotificationProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  useEffect(() => dispatch(receiveSystemLinks()), [dispatch])
  return children
}
