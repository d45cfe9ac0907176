import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {findFaults} from './support/axe'
import {home, journey} from './support/journey'

const open = (page: Page, chapter: string) => page.goto(`${home}gallery/?section=${chapter}`)
const press = (page: Page, name: string) => page.getByRole('button', {name, exact: true}).first().press('Enter')

journey('when the lower of two toasts is closed early, the upper one moves down and still disappears on time', async ({page}) => {
  await open(page, 'dialogs')
  await press(page, 'Two toasts')
  // The first toast with this text is a static example.
  const upper = page.getByTestId(/^toast-message-/).filter({hasText: 'Not enough'})
  const fromBottom = async () => Math.round((844 - ((await upper.nth(1).boundingBox())?.y ?? 0)) / 10) * 10
  await expect.poll(fromBottom).toBe(120)
  await page.getByTestId('toast-message-close-button-0').last().press('Enter')
  await expect.poll(fromBottom).toBe(60)
  await expect.poll(() => upper.count(), {timeout: 5000}).toBe(1)
})

journey('a dialog replaces the one that opened it and gets the keyboard focus, which returns to the button afterwards', async ({page}) => {
  await open(page, 'dialogs')
  await press(page, 'A dialog that opens another')
  await page.getByRole('dialog', {name: 'Episode Options'}).getByRole('button', {name: 'Sleep Timer'}).press('Enter')
  const second = page.getByRole('dialog', {name: 'Sleep Timer'})
  await expect.poll(() => second.evaluate(dialog => dialog.contains(document.activeElement))).toBe(true)
  expect(await page.getByText('Episode Options').count()).toBe(0)
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await second.waitFor({state: 'detached'})
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('A dialog that opens another')
})

journey('a long text is truncated until the user expands it', async ({page}) => {
  await open(page, 'content')
  const text = page.getByTestId('truncated')
  const lines = async () => Math.round(((await text.locator('div').first().boundingBox())?.height ?? 0) / 20)
  await expect.poll(lines).toBe(3)
  await text.getByRole('button', {name: 'Read More'}).press('Enter')
  await expect.poll(lines).toBeGreaterThan(7)
  await text.getByRole('button', {name: 'Read Less'}).press('Enter')
  await expect.poll(lines).toBe(3)
})

journey('scripts in a description do not run, and its links open in a new window', async ({page}) => {
  await open(page, 'content')
  await page.getByText('would run a script').press('Enter')
  await Promise.all([page.waitForEvent('popup'), page.getByText('our page').first().press('Enter')])
  expect(await page.title()).toBe('Brimola’s design system')
})

journey.for(['tokens', 'icons', 'logos', 'content', 'forms', 'dialogs', 'episode', 'downloads', 'player', 'catalogue', 'accounts'])(
  'the components of "%s" work with a screen reader and a keyboard',
  async (chapter, {page}) => {
    await open(page, chapter)
    await page.getByRole('main').waitFor()
    expect(await findFaults(page)).toEqual([])

    const unfocusable = await page.evaluate(() => {
      const isPressable = (element: Element | null) => element !== null && getComputedStyle(element).cursor === 'pointer'
      return [...document.querySelectorAll<HTMLElement>('main *, [role=main] *')]
        .filter(element => isPressable(element) && !isPressable(element.parentElement))
        .filter(element => element.tabIndex < 0 && !element.querySelector('[tabindex="0"], button, input') && !element.ariaDisabled && !element.ariaHidden)
        .map(element => element.outerHTML.slice(0, 200))
    })
    expect(unfocusable).toEqual([])
  },
)
