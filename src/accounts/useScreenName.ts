import {useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {setCurrentScreen} from '#/navigation/currentScreen'

/** Reports the current screen on mount, named after its navigators and itself. Returns that full name. */
export function useScreenName(...names: string[]): string {
  const dispatch = useAppDispatch()
  const name = names.join(' - ')
  useEffect(() => void dispatch(setCurrentScreen(name)), [dispatch, name])
  return name
}
