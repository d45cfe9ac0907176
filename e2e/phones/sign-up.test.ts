import {setTimeout as sleep} from 'node:timers/promises'
import {expect} from 'vitest'
import {onPhones} from '../support/phones'

onPhones(
  'a new user of a provider creates an account with the button only, enters personal details, follows no show and sees Home',
  async ({me, phone, backEnd}) => {
    await backEnd.control('PATCH', '/test/config', {onboarding: {optional_screen_display: true, optional_field_display: {birthDate: true, phoneNumber: true}}})
    await me.restart()
    await me.press("Let's Go!")
    await me.press('Sign In Google')
    await me.press('Nora Newcomer')
    await me.press('Email Input')
    phone.keyboard.submit()
    await sleep(500)
    await expect(backEnd.user('nora@example.com')).rejects.toThrow('404')
    await me.press('Create Account')
    await me.press('Date of Birth')
    await me.pickDate(new Date(1990, 4, 3))
    if (phone.os === 'ios') await me.press('Done')
    await me.see('May 3, 1990')
    await me.type('Phone Number', '5550100')
    await me.press('Next')
    await me.see('Pick some shows')
    await me.press('Back')
    await me.see('Last bit of info.')
    await me.back() // does nothing, as the account exists by now
    await me.press('Next')
    await me.press('Done')
    await me.see('New & Featured')
    expect((await backEnd.user('nora@example.com')).attributes).toMatchObject({birthdate: '1990-05-03', phone_number: '+15550100'})
  },
)
