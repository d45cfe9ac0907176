import {existsSync, readdirSync, readFileSync, statSync} from 'node:fs'
import {join} from 'node:path'
import {expect} from 'vitest'
import {signIn} from '../support/hands'
import {lockScreen, sounding} from '../support/phone/modules/player'
import type {Phone} from '../support/phone/phone'
import {onPhones} from '../support/phones'

const ID = '1001013'
const PATH = `/media/free/${ID}.mp3`

const fileOf = (phone: Phone, id: string) => join(phone.disk, 'documents/downloadEngine', id, 'media.mp3')
/** iOS keeps incomplete files elsewhere. */
const receivedBytes = (phone: Phone) => {
  const part = `${fileOf(phone, ID)}.part`
  const files = phone.os === 'ios' ? readdirSync(phone.disk).filter(name => name.startsWith('CFNetworkDownload')) : existsSync(part) ? [part] : []
  return files.reduce((sum, name) => sum + statSync(phone.os === 'ios' ? join(phone.disk, name) : name).size, 0)
}

onPhones('a download is complete even if a captive portal responded first and the application was restarted in between', async ({me, phone, backEnd}) => {
  await signIn(me)
  await me.press(/^The Winter Timetable/)
  await me.see('The Lounge Piano')
  await backEnd.fault({match: PATH, mode: 'status', status: 200, body: 'Log in', times: 2})
  await backEnd.fault({match: PATH, mode: 'slow', bytesPerSecond: 20_000, times: 0})
  await me.press('Download the episode')
  await expect.poll(() => receivedBytes(phone)).toBeGreaterThan(10_000)
  await backEnd.clearFaults()
  await me.restart()
  await me.press('My Library')
  await me.press('Downloads')
  await me.see('The Lounge Piano')
  const served = await fetch(`http://127.0.0.1:${backEnd.port}${PATH}`)
  expect(readFileSync(fileOf(phone, ID)).equals(Buffer.from(await served.arrayBuffer()))).toBe(true)
  const isResumed = (await backEnd.requests()).some(({path, headers}) => path === PATH && headers['if-range'])
  expect(isResumed).toBe(phone.os === 'android') // iOS starts from zero

  await me.press(/^The Lounge Piano S2/)
  await expect.poll(() => sounding(phone)?.source.uri).toMatch(/^file:/)
  expect(lockScreen(phone)).toMatchObject({title: 'The Lounge Piano', artwork: expect.any(String)})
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

onPhones('episodes that are downloading when the phone goes into the pocket are there when it comes out again', async ({me, phone, backEnd}) => {
  const ids = ['1001013', '1001012', '1001011']
  await signIn(me)
  await backEnd.fault({match: '/media/free/', mode: 'slow', bytesPerSecond: 50_000, times: 0})
  for (const id of ids) {
    phone.openUrl(`brimola://episodes/${id}`)
    await me.press('Download', 'episode-page-view')
    await me.see('Cancel Download')
  }
  await phone.suspend()
  await backEnd.clearFaults()
  if (phone.os === 'ios') await expect.poll(() => ids.every(id => existsSync(fileOf(phone, id)))).toBe(true)
  phone.turnTo('active')
  await expect.poll(() => ids.every(id => existsSync(fileOf(phone, id)))).toBe(true)
})
