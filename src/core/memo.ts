// biome-ignore lint/style/noRestrictedImports: this is the place
import {type FunctionComponent, memo as reactMemo} from 'react'
import {shallowEqual} from 'react-redux'

/**
 * Draws a component anew only when its properties have changed. With React's default comparison its effect events would keep what they saw
 * at the first drawing; one that is handed in spares them that.
 */
export const memo = <Props extends object>(
  component: FunctionComponent<Props>,
  isSame: (before: Readonly<Props>, after: Readonly<Props>) => boolean = shallowEqual,
) => reactMemo(component, isSame)
