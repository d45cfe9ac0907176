// biome-ignore lint/style/noRestrictedImports: the wrapper that everything else imports
import {type FunctionComponent, memo as reactMemo} from 'react'
import {shallowEqual} from 'react-redux'

/**
 * `React.memo`, always with an explicit comparison. With React's default one, functions from `useEffectEvent` in the component keep the
 * stale closure of the first render.
 */
export const memo = <Props extends object>(
  component: FunctionComponent<Props>,
  isSame: (before: Readonly<Props>, after: Readonly<Props>) => boolean = shallowEqual,
) => reactMemo(component, isSame)
