import {useLayoutEffect, useRef} from 'react'
import {useDispatch, useSelector} from 'react-redux'
import type {AppDispatch, RootState} from './rootReducer'

export const useAppDispatch = useDispatch.withTypes<AppDispatch>()
/** A selector that returns a new object on every call needs `shallowEqual` as the second argument. */
export const useAppSelector = useSelector.withTypes<RootState>()

/** A ref to the latest selected value, for callbacks that are registered once and would otherwise have a stale closure. */
export function useSelectorRef<Value>(selector: (state: RootState) => Value) {
  const value = useAppSelector(selector)
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  }, [value])
  return latest
}
