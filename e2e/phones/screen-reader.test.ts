import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import type {Phone} from '../support/phone/phone'
import {type Drawn, isWithin, nameOf, sceneOf, textOf} from '../support/phone/scene'
import {onPhones} from '../support/phones'
import {signIn} from '../support/roads'

const isHidden = (view: Drawn | null): boolean =>
  view !== null && (view.props.accessibilityElementsHidden || view.props.importantForAccessibility === 'no-hide-descendants' || isHidden(view.above))

/** What a finger can press and a screen reader does not offer: neither itself, nor a part of it, nor what it is a part of. */
function findSilent(phone: Phone): string[] {
  const scene = sceneOf(phone).filter(view => view.visible.width > 1 && view.visible.height > 1 && !isHidden(view))
  const controls = scene.filter(({props}) => props.accessible && props.accessibilityRole)
  const nameless = controls.filter(view => !nameOf(view).trim()).map(({props}) => `A ${props.accessibilityRole} without a name`)
  const silent = scene
    .filter(({node, props}) => 'onClick' in props && !props.accessibilityState?.disabled && textOf(node).trim())
    .filter(view => !controls.some(control => isWithin(control, view) || isWithin(view, control)))
    .map(({node}) => textOf(node))
  return [...nameless, ...silent]
}

onPhones('a screen reader offers whatever a finger can press', async ({me, phone}) => {
  const listen = async (place: string) => {
    await sleep(300)
    expect.soft(findSilent(phone), place).toEqual([])
  }
  await me.see("Let's Go!")
  await listen('welcome')
  await signIn(me)
  await listen('Home')
  await me.press(/^The Winter Timetable/)
  await me.see('The Lounge Piano')
  await listen('show')
  await me.press('Sort Options')
  await listen('sorting')
  await me.press('Back button')
  await me.press('Download the episode')
  await me.press('My Library')
  await me.see('Morning Ledger')
  await listen('shows')
  await me.press('Downloads')
  await me.see('The Lounge Piano')
  await listen('downloads')
  await me.press('The Man Who Slept Standing')
  await me.press('Playback speed 1x')
  await listen('player')
  await me.press('Close')
  await me.press('Show overflow')
  await listen('menu')
})
