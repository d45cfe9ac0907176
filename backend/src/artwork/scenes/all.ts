/*
 * Merges the four scene modules into one record whose keys form the SceneName type.
 */
import type {Scene} from '../shapes.ts'
import * as land from './land.ts'
import * as rooms from './rooms.ts'
import * as signs from './signs.ts'
import * as water from './water.ts'

export const scenes = {...water, ...rooms, ...land, ...signs} satisfies Record<string, Scene>
export type SceneName = keyof typeof scenes
