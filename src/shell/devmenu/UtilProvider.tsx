import {createContext, type ReactNode, useMemo} from 'react'
import {useAppSelector} from '#/data/store/hooks'
import type {RootState} from '#/data/store/rootReducer'

export const UtilContext = createContext({} as {state: RootState})

/** Provides the whole state to the dev menu. Consumers re-render on every change, so don't use it elsewhere. */
export function UtilProvider({children}: {children: ReactNode}) {
  const state = useAppSelector(rootState => rootState, {devModeChecks: {identityFunctionCheck: 'never'}})
  const value = useMemo(() => ({state}), [state])
  return <UtilContext value={value}>{children}</UtilContext>
}
