/** A component that only a page runs, see `runOnPage.web.ts`. Phones start theirs natively. */
export function runOnPage(_name: string, _ready?: Promise<unknown>) {}
