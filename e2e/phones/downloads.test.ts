import {existsSync, readFileSync, statSync} from 'node:fs'
import {join} from 'node:path'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {onPhones} from '../support/phones'

const ID = '1001013'
const PATH = `/media/free/${ID}.mp3`

onPhones('a download is complete even if a captive portal responded first and the application was restarted in between', async ({me, phone, backEnd}) => {
  const file = join(phone.disk, 'documents/downloadEngine', ID, 'media.mp3')
  const receivedBytes = () => (existsSync(`${file}.part`) ? statSync(`${file}.part`).size : 0)
  await signIn(me)
  await me.press(/^The Winter Timetable/)
  await me.see('The Lounge Piano')
  await backEnd.fault({match: PATH, mode: 'status', status: 200, body: 'Log in', times: 2})
  await backEnd.fault({match: PATH, mode: 'slow', bytesPerSecond: 20_000, times: 0})
  await me.press('Download the episode')
  await expect.poll(receivedBytes).toBeGreaterThan(10_000)
  await backEnd.clearFaults()
  await me.restart()
  await me.press('My Library')
  await me.press('Downloads')
  await me.see('The Lounge Piano')
  const served = await fetch(`http://127.0.0.1:${backEnd.port}${PATH}`)
  expect(readFileSync(file).equals(Buffer.from(await served.arrayBuffer()))).toBe(true)
  const isResumed = (await backEnd.requests()).some(({path, headers}) => path === PATH && headers['if-range'])
  expect(isResumed).toBe(phone.os === 'android') // iOS starts from zero
})

onPhones('a video download on Android is complete even if the connection breaks while its playlists arrive', async ({me, phone, backEnd}) => {
  if (phone.os === 'ios') return // stores no streams
  await signIn(me, 'plus@example.com')
  phone.kill()
  phone.start('brimola://episodes/1006005')
  await me.press('Download')
  await backEnd.fault({match: '/media/stream/', mode: 'cut'})
  await backEnd.fault({match: '/media/stream/1006005/', mode: 'cut'})
  await me.press('Download Video')
  await me.see('Downloaded')
  const playlist = readFileSync(join(phone.disk, 'documents/downloadEngine/1006005-plus/index.m3u8'), 'utf8')
  expect(playlist.match(/^#EXTINF/gm)).toHaveLength(30) // of four seconds
})
