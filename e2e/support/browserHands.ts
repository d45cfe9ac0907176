import type {Locator, Page} from 'playwright-core'
import {expect} from 'vitest'
import type {Hands, Name} from './hands'
import {home} from './world'

const sound = (page: Page) =>
  page.evaluate(() => {
    const player = document.querySelector('video')
    return player && !player.paused && player.readyState > 2 ? player.currentTime : -1
  })

/** User actions in a browser. */
export class BrowserHands implements Hands {
  constructor(private page: Page) {}

  async open(): Promise<void> {
    await this.page.goto(home)
  }

  private within(testId?: string): Page | Locator {
    return testId ? this.page.getByTestId(testId) : this.page
  }

  private find(name: Name, testId?: string): Locator {
    const inside = this.within(testId)
    const [button, ...others] = (['button', 'tab', 'link', 'radio', 'checkbox'] as const).map(role => inside.getByRole(role, {name, exact: true}))
    return others
      .reduce((all, other) => all.or(other), button as Locator)
      .locator('visible=true')
      .first()
  }

  async press(name: Name, within?: string): Promise<void> {
    // A system dialog blocks everything below it.
    const dialog = this.page.getByRole('alertdialog')
    if (await dialog.count()) return dialog.getByRole('button', {name, exact: true}).click()
    const control = this.find(name, within)
    const text = this.within(within).getByText(name, {exact: true}).locator('visible=true').first()
    await control.or(text).first().waitFor()
    // A row that re-renders is briefly not a control.
    const isControl = await control.waitFor({timeout: 1000}).then(
      () => true,
      () => false,
    )
    await (isControl ? control : text).click()
  }

  async type(field: string, text: string): Promise<void> {
    await this.page.getByLabel(field, {exact: true}).locator('visible=true').fill(text)
  }

  async see(name: Name, within?: string): Promise<void> {
    const inside = this.within(within)
    const target = inside
      .getByText(name, {exact: true})
      .or(inside.getByLabel(name, {exact: true}))
      .locator('visible=true')
      .first()
    // Virtualized lists render only visible rows, so scroll down until it appears.
    for (let attempt = 0; attempt < 5; attempt += 1) {
      if (
        await target.waitFor({timeout: 3000}).then(
          () => true,
          () => false,
        )
      )
        return
      await this.page.mouse.move(195, 500)
      await this.page.mouse.wheel(0, 500)
    }
    await target.waitFor({timeout: 3000})
  }

  async miss(name: Name, within?: string): Promise<void> {
    const inside = this.within(within)
    await expect
      .poll(() =>
        inside
          .getByText(name, {exact: true})
          .or(inside.getByLabel(name, {exact: true}))
          .locator('visible=true')
          .count(),
      )
      .toBe(0)
  }

  async back(): Promise<void> {
    await this.press('Back button')
  }

  async hear(second: number): Promise<number> {
    await expect.poll(() => sound(this.page), {timeout: 15_000 + second * 1000}).toBeGreaterThanOrEqual(second)
    return sound(this.page)
  }

  async silence(): Promise<void> {
    await expect.poll(() => sound(this.page)).toBe(-1)
  }

  async restart(): Promise<void> {
    const next = await this.page.context().newPage()
    await this.page.close()
    this.page = next
    await this.open()
  }
}
