import type {Page} from 'playwright-core'

type Navigation = {
  getState(): {key: string; routeNames: string[]; routes: {name: string; state?: {key: string}}[]}
  getParent(): Navigation | undefined
  navigate(name: string, params: object | undefined, how: {pop: true}): void
}
type Fiber = {memoizedProps: {navigation?: Partial<Navigation>} | null; child: Fiber | null; sibling: Fiber | null}

/**
 * Opens the first screen that is not in `seen` and returns its name, or undefined when there is none left.
 * It finds the navigators in React's fiber tree, so no list of screens has to be maintained.
 */
export function openNextScreen(page: Page, seen: string[], parameters: Record<string, object>): Promise<string | undefined> {
  return page.evaluate(
    ([known, params]) => {
      const root = document.getElementById('root') as unknown as Record<string, Fiber>
      const container = Object.keys(root).find(key => key.startsWith('__reactContainer')) ?? ''
      const navigators = new Map<string, Navigation>()
      const waiting: (Fiber | null | undefined)[] = [root[container]]
      while (waiting.length) {
        const fiber = waiting.pop()
        if (!fiber) continue
        const navigation = fiber.memoizedProps?.navigation
        if (navigation?.navigate && navigation.getState) navigators.set(navigation.getState().key, navigation as Navigation)
        waiting.push(fiber.sibling, fiber.child)
      }

      /** Closes the screens above the navigator and selects its tab. */
      const reveal = (navigation: Navigation) => {
        const parent = navigation.getParent()
        const holder = parent?.getState().routes.find(({state}) => state?.key === navigation.getState().key)
        if (!parent || !holder) return
        reveal(parent)
        parent.navigate(holder.name, undefined, {pop: true})
      }
      // Innermost navigators first, because opening a screen in an outer one may unmount them.
      for (const navigation of [...navigators.values()].reverse()) {
        const name = navigation.getState().routeNames.find(route => !known.includes(route))
        if (!name) continue
        reveal(navigation)
        navigation.navigate(name, params[name], {pop: true})
        return name
      }
      return undefined
    },
    [seen, parameters] as const,
  )
}
