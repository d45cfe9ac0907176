import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import type {Phone} from '../support/phone/phone'
import {type Drawn, isWithin, middle, nameOf, sceneOf, textOf, touched} from '../support/phone/scene'
import {isScroll, isWindow} from '../support/phone/tree'
import {onPhones} from '../support/phones'

const outwards = (view?: Drawn | null): Drawn[] => (view ? [view, ...outwards(view.above)] : [])

const PRESSED = new Set(['button', 'link', 'radio', 'switch', 'tab', 'togglebutton'])

/**
 * Returns the accessibility faults of the screen: controls without a name, covered controls that a screen reader still offers, controls that
 * a double tap does not press, and pressable views that the reader does not offer, neither themselves nor through a parent or child.
 */
function findFaults(phone: Phone): string[] {
  const scene = sceneOf(phone)
  const {height, insets} = phone.screen
  const window = scene.findLast(({node}) => isWindow(node))
  // iOS ignores the siblings of a modal view.
  const modals = scene.filter(({props}) => phone.os === 'ios' && props.accessibilityViewIsModal)
  const isHidden = (view: Drawn) =>
    (window && !isWithin(view, window)) ||
    outwards(view).some(
      at =>
        at.props.accessibilityElementsHidden ||
        at.props.importantForAccessibility === 'no-hide-descendants' ||
        modals.some(modal => modal !== at && modal.above === at.above),
    )
  const isUnderLayer = (view: Drawn) =>
    outwards(touched(scene, middle(view.visible))).some(
      ({visible, node}) => visible.height >= height - insets.top - insets.bottom && !outwards(view).some(outer => outer.node === node),
    )

  const visible = scene.filter(view => view.visible.width > 1 && view.visible.height > 1)
  const controls = visible.filter(view => view.props.accessible && view.props.accessibilityRole && !isHidden(view))
  const nameless = controls.filter(view => !nameOf(view).trim()).map(({props}) => `A ${props.accessibilityRole} without a name`)
  const covered = controls.filter(isUnderLayer).map(view => `"${nameOf(view)}" lies under something else`)
  // iOS presses the middle of a view that does not take a double tap itself.
  const listOf = (view?: Drawn) => outwards(view).find(({node}) => isScroll(node))?.node
  const unresponsive = controls.filter(view => {
    if (phone.os !== 'ios' || !PRESSED.has(view.props.accessibilityRole) || view.props.accessibilityState?.disabled || view.props.onAccessibilityTap)
      return false
    const target = touched(scene, middle(view.visible))
    const pressed = outwards(target).find(({props}) => 'onClick' in props)
    return listOf(target) === listOf(view) && !(pressed && isWithin(pressed, view))
  })
  const missing = visible
    .filter(({node, props}) => 'onClick' in props && !props.accessibilityState?.disabled && textOf(node).trim())
    .filter(view => !isUnderLayer(view) && !controls.some(control => isWithin(control, view) || isWithin(view, control)))
    .map(({node}) => `"${textOf(node)}" is not offered`)
  return [...nameless, ...covered, ...unresponsive.map(view => `A double tap does not press "${nameOf(view)}"`), ...missing]
}

onPhones('a screen reader offers everything that a finger can press', async ({me, phone}) => {
  const expectNoFaults = async (screen: string) => {
    await sleep(300)
    await expect.poll(() => findFaults(phone), {message: screen}).toEqual([])
  }
  await me.see("Let's Go!")
  await expectNoFaults('welcome')
  await signIn(me)
  await expectNoFaults('Home')
  await me.press('App Settings')
  await me.see('Continuous Play')
  await expectNoFaults('settings')
  await me.press(/^My Account/)
  await me.see('Linked Accounts')
  await expectNoFaults('account')
  await me.press('Back')
  await me.press('Close')
  await me.press(/^The Winter Timetable/)
  await me.see('The Lounge Piano')
  await expectNoFaults('show')
  await me.press('Sort Options')
  await expectNoFaults('sorting')
  await me.press('Back button')
  await me.press('Download the episode')
  await me.press('My Library')
  await me.see('Morning Ledger')
  await expectNoFaults('shows')
  await me.press('Downloads')
  await me.see('The Lounge Piano')
  await expectNoFaults('downloads')
  await me.press('The Man Who Slept Standing')
  await me.press('Playback speed 1x')
  await expectNoFaults('player')
  await me.press('Close')
  await me.press('Show overflow')
  await expectNoFaults('menu')
})
