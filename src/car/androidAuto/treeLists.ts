import {BrimolaAndroidAuto} from '#/platform/androidAuto/androidAuto'
import type {AndroidAutoItem} from '#/platform/androidAuto/contract'
import type {CarItem} from '../items'
import {getEmptyMessage} from '../vocabulary'
import {toMessage, toNode} from './nodes'

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** Lists that are sent to the car as a whole. If only single entries have changed, only those are sent again. */
export function createTreeLists() {
  const sent = new Map<string, AndroidAutoItem[]>()
  return {
    show(targetId: string, items: readonly CarItem[], ifEmpty = getEmptyMessage()) {
      const children = items.length ? items.map(toNode) : [toMessage(targetId, ifEmpty)]
      const before = sent.get(targetId)
      sent.set(targetId, children)
      const hasSameEntries = before?.length === children.length && children.every(({id}, index) => id === before[index]?.id)
      if (!hasSameEntries) return BrimolaAndroidAuto.addChildrenToId({targetId, children, update: before !== undefined})
      for (const [index, child] of children.entries()) if (!isSame(child, before[index])) BrimolaAndroidAuto.replaceChild({targetId, child})
    },
    /** Sends the list again after the car has lost it. Returns false if it was never sent. */
    resend(targetId: string): boolean {
      const children = sent.get(targetId)
      if (children) BrimolaAndroidAuto.addChildrenToId({targetId, children})
      return children !== undefined
    },
  }
}
