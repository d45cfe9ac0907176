import {useEffect} from 'react'
import {useAppDispatch} from '#/data/store/hooks'
import {setCurrentScreen} from '#/navigation/currentScreen'

/** Records a screen that is seen once, by the names of its navigators and its own. Gives the whole name. */
export function useScreenName(...names: string[]): string {
  const dispatch = useAppDispatch()
  const name = names.join(' - ')
  useEffect(() => void dispatch(setCurrentScreen(name)), [dispatch, name])
  return name
}
