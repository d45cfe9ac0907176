import {type ReactNode, useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {receiveSystemLinks} from './receiveLinks'

/** Takes the links that the system hands in, such as a press on the notification of what plays. */
export function NotificationProvider({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  useEffect(() => dispatch(receiveSystemLinks()), [dispatch])
  return children
}
