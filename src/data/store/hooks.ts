import {useLayoutEffect, useRef} from 'react'
import {useDispatch, useSelector} from 'react-redux'
import type {AppDispatch, RootState} from './rootReducer'

export const useAppDispatch = useDispatch.withTypes<AppDispatch>()
/** A selector that builds a record on every call needs `shallowEqual` beside it. */
export const useAppSelector = useSelector.withTypes<RootState>()

/** The selected value for callbacks that are registered once and would otherwise keep an old one. */
export function useSelectorRef<Value>(selector: (state: RootState) => Value) {
  const value = useAppSelector(selector)
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  }, [value])
  return latest
}
