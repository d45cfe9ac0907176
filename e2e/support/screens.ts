import type {Page} from 'playwright-core'

type Navigation = {
  getState(): {key: string; routeNames: string[]; routes: {name: string; state?: {key: string}}[]}
  getParent(): Navigation | undefined
  navigate(name: string, params: object | undefined, how: {pop: true}): void
}
type Fiber = {memoizedProps: {navigation?: Partial<Navigation>} | null; child: Fiber | null; sibling: Fiber | null}

type Choice = {seen: string[]} | {wanted: string}

/** Finds the navigators in React's fiber tree, so no list of screens has to be maintained. */
function open(page: Page, choice: Choice, parameters: Record<string, object>): Promise<string | undefined> {
  return page.evaluate(
    ([chosen, params]) => {
      const isChosen = (route: string) => ('wanted' in chosen ? route === chosen.wanted : !chosen.seen.includes(route))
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
        const name = navigation.getState().routeNames.find(isChosen)
        if (!name) continue
        reveal(navigation)
        navigation.navigate(name, params[name], {pop: true})
        return name
      }
      return undefined
    },
    [choice, parameters] as const,
  )
}

/** Opens the first screen that is not in `seen` and returns its name, or undefined when there is none left. */
export const openNextScreen = (page: Page, seen: string[], parameters: Record<string, object>) => open(page, {seen}, parameters)

/** Opens a screen by its name, even if no other screen leads there. */
export const openScreen = (page: Page, name: string, parameters: object) => open(page, {wanted: name}, {[name]: parameters})
