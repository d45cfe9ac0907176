import {expect} from 'vitest'
import {everywhere} from '../support/phones'

const OLDEST = 'The Price of an Empty Shelf'

/** The progress in an episode of 40 seconds. The player reports its position once a second. */
const percentageAt = (seconds: number) => expect.closeTo(seconds / 0.4, -1)

everywhere('a new user signs up, finds and follows a show, listens, and resumes where they left off', async ({me, backEnd}) => {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', 'zoe@example.com')
  await me.press('Continue')
  await me.type('Name Input', 'Zoe')
  await me.press('Next')
  await me.type('Password Input', 'Listen-1234')
  await me.press('Create Account')

  await me.press(/^Morning Ledger/)
  await me.press(/^Sort Options/)
  await me.press('Oldest to Newest')
  await me.press('Back button')
  await me.press('Add to favorites')
  await me.press(/^Play/, `episode-card-${OLDEST}`)
  await me.hear(4)
  await me.press('Play/Pause')
  await me.silence()
  await expect
    .poll(() => backEnd.user('zoe@example.com'))
    .toMatchObject({
      favorite: [{seriesID: '1002', status: 'active'}],
      history: [{episodeID: '1002001', percentageCompleted: percentageAt(4)}],
    })

  await me.restart()
  await me.see('Continue Listening') // Home renders the rows below only when the user scrolls to them
  await me.see('New from Your Shows')
  await me.press(OLDEST, 'continue-episode-title')
  expect(await me.hear(5)).toBeLessThan(9)
})
