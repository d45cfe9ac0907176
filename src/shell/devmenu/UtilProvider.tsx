import {createContext, type ReactNode, useMemo} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import type {RootState} from '#/data/store/rootReducer'

export const UtilContext = createContext({} as {state: RootState})

/** The whole state, for tools. What uses it is drawn anew on every change, so it stands around nothing else. */
export function UtilProvider({children}: {children: ReactNode}) {
  const state = useAppSelector(whole => whole)
  const value = useMemo(() => ({state}), [state])
  return <UtilContext value={value}>{children}</UtilContext>
}
