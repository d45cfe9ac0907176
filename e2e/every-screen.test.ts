import type {Page} from 'playwright-core'
import {expect} from 'vitest'
import {findFaults} from './support/axe'
import {home, journey} from './support/journey'
import {raisePlayer} from './support/player'
import {openNextScreen} from './support/screens'
import {button, openSignedIn, tab} from './support/signIn'

const google = {thirdPartyNameParam: 'Google', providerTokenParam: 'forged'}
const assistant = {redirectUri: 'http://localhost:4000/assistant', alexaState: 'a', alexaScope: 'b', clientID: 'c'}

/** Screens that need parameters to show their content. All others open without. */
const parameters = {
  Show: {seriesID: '1001'},
  Episode: {episodeID: '1001011'},
  'Collection Room': {id: '3001'},
  'Hero Video Player': {url: 'http://localhost:4000/missing.m3u8'},
  Alexa: assistant,
  AlexaLink: assistant,
  AlexaLoading: assistant,
  ThirdPartyLoading: google,
  ThirdPartyConfirm: google,
  ExistingAccount: google,
  ExistingAccountWithLogin: {emailFromToken: 'free@example.com'},
  ReturnToLogin: {currentLinkedProvider: 'SignInWithApple'},
  AccountLinkSuccess: {provider: 'Google'},
  LoggedInSuccessThirdParty: {provider: 'Google', providerTokenParam: 'forged'},
}

/** Waits until the text of the page stops changing. */
async function waitUntilStable(page: Page) {
  let before = ''
  await expect
    .poll(
      async () => {
        const now = await page.locator('body').innerText()
        const isSame = now === before
        before = now
        return isSame
      },
      {interval: 250, timeout: 10_000},
    )
    .toBe(true)
}

async function checkAllScreens(page: Page) {
  const seen: string[] = []
  for (;;) {
    const name = await openNextScreen(page, seen, parameters)
    if (!name) return seen
    seen.push(name)
    await waitUntilStable(page)
    expect.soft(await findFaults(page), name).toEqual([])
    expect.soft(await page.getByText("We're unable to show this screen right now.").locator('visible=true').count(), `${name} fails to render`).toBe(0)
  }
}

journey('no screen has accessibility violations or fails to render', async ({page}) => {
  await page.goto(home)
  await button(page, "Let's Go!").waitFor()
  expect(await checkAllScreens(page)).toContain('ThirdPartyConfirm')

  await openSignedIn(page)
  expect(await checkAllScreens(page)).toContain('Ad Consent')
})

journey('Escape closes a dialog without any other effect and returns the focus to its opener, and an answer closes it too', async ({page}) => {
  const openAndEscape = async (...openers: (string | RegExp)[]) => {
    for (const opener of openers) {
      const control = button(page, opener).first()
      await control.press('Enter')
      await page.getByRole('dialog').waitFor()
      expect.soft(await findFaults(page), String(opener)).toEqual([])
      await page.keyboard.press('Escape')
      await page.getByRole('dialog').waitFor({state: 'detached'})
      await expect.poll(() => control.evaluate(element => element === document.activeElement), {message: String(opener)}).toBe(true)
    }
  }
  await openSignedIn(page)
  await raisePlayer(page)
  await openAndEscape('Playback speed 1x', 'Sleep timer button', 'Cast Audio', 'Show overflow')
  await button(page, 'Hide player button').press('Enter')
  await button(page, /^The Winter Timetable/).press('Enter')
  await openAndEscape('Sort Options', 'Season 2: The Winter Timetable', 'About the Series', 'Share')
  await tab(page, 'My Library').click()
  await button(page, 'Edit button').click()
  const removal = button(page, 'Remove The Long Ferry from library')
  await openAndEscape('Remove The Long Ferry from library')
  for (const answer of ['Close confirmation', 'Remove']) {
    await removal.click()
    await button(page, answer).click()
  }
  await removal.waitFor({state: 'detached'})
  await tab(page, 'Home').click()
})
