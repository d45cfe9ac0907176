import {expect} from 'vitest'
import {everywhere} from '../support/phones'

everywhere('the user switches to another home page and back, an episode stops a playing trailer, and a hero card opens its show', async ({me, backEnd}) => {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', 'free@example.com')
  await me.press('Continue')
  await me.type('Password Input', 'Listen-1234')
  await me.press('Log In')

  await me.press('Kids Home')
  await me.see('For Small Ears')
  await me.press('All Content Home')
  await me.press('Watch Trailer', 'hero-carousel-0')
  await me.see('Pause Trailer', 'hero-carousel-0')
  await me.press('Play/Pause')
  await me.hear(23)
  await me.see('Watch Trailer', 'hero-carousel-0')
  await me.press(/^The case is closed/)
  await me.press('Add to favorites', 'show-page')
  await expect.poll(async () => (await backEnd.records({service: 'analytics'})).map(({name}) => name)).toContain('Home-Loaded')
})
