import {onPhones} from '../support/phones'
import {signIn} from '../support/roads'

onPhones(
  'with large text on a small phone every step to an episode can be read and pressed',
  async ({me}) => {
    await signIn(me, 'new@example.com')
    await me.press(/^Morning Ledger/)
    await me.press(/^Sort Options/)
    await me.press('Oldest to Newest')
    await me.press('Back button')
    await me.press(/^Play/, 'episode-card-The Price of an Empty Shelf')
    await me.hear(1)
    for (const name of ['Go to Show', 'Playback speed 1x', 'Skips back button', 'Play/Pause', 'Skip forward button', 'Sleep timer button']) await me.see(name)
    await me.press('Hide player button')
    await me.see('Currently Listening')
  },
  {width: 360, height: 640, fontScale: 1.3},
)
