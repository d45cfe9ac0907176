import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {sounding} from '../support/phone/modules/player'
import {onPhones} from '../support/phones'

onPhones(
  'on a small phone with large text, every control on the way to an episode is readable and can be pressed',
  async ({me, phone}) => {
    await signIn(me, 'new@example.com')
    await me.press(/^Morning Ledger/)
    await me.press(/^Sort Options/)
    await me.press('Oldest to Newest')
    await me.press('Back button')
    await me.press(/^Play/, 'episode-card-The Price of an Empty Shelf')
    await me.hear(1)
    await me.see('Go to Show')
    await me.press('Skip forward button')
    await me.hear(31)
    await me.press('Skips back button')
    await expect.poll(() => sounding(phone)?.currentTime).toBeCloseTo(20, -1)
    await me.press('Playback speed 1x')
    await me.press('0.75x')
    await me.see('Playback speed 0.75x')
    expect(sounding(phone).playbackRate).toBe(0.75)
    await me.press('Sleep timer button')
    await me.press('In One Hour')
    await me.see('On')
    await me.press('Play/Pause')
    await me.press('Hide player button')
    await me.see('Continue Listening')
  },
  {width: 360, height: 640, fontScale: 1.3},
)

onPhones(
  'the reason why a form is rejected is visible with the keyboard open, and after scrolling down to the button',
  async ({me, phone}) => {
    const expectReason = (reason: string) => expect.poll(() => me.texts()).toContainEqual(expect.stringContaining(reason))
    await me.press("Let's Go!")
    await me.press('Sign In email')
    await me.press('Email Input')
    phone.keyboard.submit()
    await expectReason('Enter a valid email address')
    await me.type('Email Input', 'free@example.com')
    await me.press('Continue')
    await me.press('Password Input')
    phone.keyboard.submit()
    await expectReason('Enter your password')

    await me.press('Back')
    await me.type('Email Input', 'zoe@example.com')
    await me.press('Continue')
    await me.type('Name Input', 'Zoe')
    await me.press('Next')
    await me.type('Password Input', 'short')
    await me.press('Create Account')
    await expectReason('Your password must be')
  },
  {width: 320, height: 568, fontScale: 2},
)

onPhones(
  'with large text the next episodes of a long show appear below the first page',
  async ({me}) => {
    await signIn(me)
    await me.press(/^Morning Ledger/)
    await me.press('Load More')
    await expect.poll(() => me.texts(), {timeout: 10_000}).toContain('The Long Queue for Plumbers')
  },
  {fontScale: 1.35},
)

onPhones(
  'after the user has changed the text size and the display size, titles are whole and the tabs can be pressed',
  async ({me, phone}) => {
    await signIn(me)
    await me.press(/^Morning Ledger/)
    await me.see('A Raise, and How to Ask', 'episode-card-A Raise, and How to Ask')
    await phone.changeSizes({fontScale: 1.5, ...(phone.os === 'android' && {width: 430, height: 1000})})
    if (phone.os === 'android') await me.press(/^Morning Ledger/)
    await me.see('A Raise, and How to Ask', 'episode-card-A Raise, and How to Ask')
    await me.press('Search')
    await me.see('Ears Only')
  },
  {width: 320, height: 744},
)
