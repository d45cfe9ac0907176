import type {Loose} from '../engine'
import type {Phone} from '../phone'
import type {StandIns} from '../standIns'
import {request} from './network'

// Integrations outside of the application: log-ins of identity providers, cast receivers, the share sheet.

const nothing = () => undefined
const events = {addListener: nothing, removeListeners: nothing}

/** Shows a system dialog. Resolves to the button that the user presses. */
const choose = (phone: Phone, title: string, texts: string[]) =>
  new Promise<string>(resolve => phone.dialogs.push({title, buttons: texts.map(text => ({text, press: () => resolve(text)}))}))

// ---- Log-ins

/** The same accounts as on the back end's log-in pages. */
const ACCOUNTS: Record<string, string> = {'Nora Newcomer': 'nora@example.com', 'Frida Free': 'free@example.com', 'Gail Google': 'google@example.com'}
const CANCELLED = '1001'

async function logIn(phone: Phone, provider: 'Google' | 'SignInWithApple', title: string) {
  phone.cover(true)
  const name = await choose(phone, title, [...Object.keys(ACCOUNTS), 'Cancel'])
  phone.engine.later(() => phone.cover(false), 50) // after the result
  const email = ACCOUNTS[name]
  if (!email) throw Object.assign(new Error('The user has cancelled'), {code: CANCELLED})
  const response = await request(phone, 'http://localhost:4000/test/provider-token', {method: 'POST', body: JSON.stringify({provider, email, name})})
  const {token} = (await response.json()) as {token: string}
  const [givenName = '', familyName = ''] = name.split(' ')
  return {token, name, email, givenName, familyName}
}

const google = (phone: Phone) => ({
  ...events,
  getConstants: () => ({SIGN_IN_CANCELLED: CANCELLED}),
  configure: () => phone.engine.promise(Promise.resolve()),
  playServicesAvailable: () => phone.engine.promise(Promise.resolve(true)),
  signOut: () => phone.engine.promise(Promise.resolve(null)),
  signIn: () =>
    phone.engine.promise(
      logIn(phone, 'Google', 'Sign in with Google').then(({token, ...user}) => ({idToken: token, user: {...user, id: user.email}, scopes: []})),
    ),
})

const appleOnIos = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    requestAsync: () =>
      phone.engine.promise(
        logIn(phone, 'SignInWithApple', 'Sign in with Apple').then(({token, email, givenName, familyName}) => ({
          user: email,
          email,
          identityToken: token,
          authorizationCode: 'code',
          fullName: {givenName, familyName},
        })),
      ),
    getCredentialStateAsync: () => phone.engine.promise(Promise.resolve(1)), // authorized
  })

const appleOnAndroid = (phone: Phone) => ({
  ResponseType: {ALL: 'ALL'},
  Scope: {ALL: 'ALL'},
  configure: nothing,
  signIn: () =>
    phone.engine.promise(
      logIn(phone, 'SignInWithApple', 'Sign in with Apple').then(({token, email, givenName: firstName, familyName: lastName}) => ({
        id_token: token,
        user: {email, name: {firstName, lastName}},
      })),
    ),
})

// ---- Casting

const RECEIVERS = ['Living Room', 'Kitchen']

/** There is no player state while the receiver loads. */
type Media = {request: Loose; position: number; at: number; rate: number; playerState?: 'playing' | 'paused'}
/** The cast session of a phone. It survives a restart of the application. */
type Casting = {device: string | null; media: Media | null; isInReach: boolean}
const castings = new WeakMap<Phone, Casting>()
const castingOf = (phone: Phone) => {
  const cached = castings.get(phone) ?? {device: null, media: null, isInReach: true}
  castings.set(phone, cached)
  return cached
}

const secondsOf = ({position, at, rate, playerState}: Media) => (playerState === 'playing' ? position + ((Date.now() - at) / 1000) * rate : position)

const statusOf = (media: Media | null) => {
  if (!media) return null
  const {mediaInfo} = media.request
  return {playerState: media.playerState, streamPosition: secondsOf(media), mediaInfo, currentQueueItem: {mediaInfo}, queueItems: [{mediaInfo}]}
}

function play(phone: Phone, media: Media | null) {
  castingOf(phone).media = media
  phone.emit('cast.status', statusOf(media))
}

const session = {session: {id: 'session'}}

function startSession(phone: Phone, device: string) {
  phone.emit('cast.starting', session)
  setTimeout(() => {
    castingOf(phone).device = device
    phone.emit('cast.started', session)
  }, 20)
}

function endSession(phone: Phone, isStopped: boolean, error?: string) {
  const casting = castingOf(phone)
  if (!casting.device) return
  if (isStopped) play(phone, null)
  casting.device = null
  phone.emit('cast.ended', {...session, error})
}

/** The episode on the receiver and its player state. */
export const playedThere = (phone: Phone) => {
  const {media} = castingOf(phone)
  return media && [media.request.mediaInfo.contentId, media.playerState]
}

/** Actions at the receiver, without the phone. */
export const livingRoom = (phone: Phone) => ({
  /** Presses a button on the television's remote control. */
  press(playerState: 'playing' | 'paused') {
    const {media} = castingOf(phone)
    if (media) play(phone, {...media, position: secondsOf(media), at: Date.now(), playerState})
  },
  endEpisode() {
    const status = statusOf(castingOf(phone).media)
    castingOf(phone).media = null
    phone.emit('cast.status', {...status, playerState: 'idle', idleReason: 'finished', currentQueueItem: null, queueItems: []})
  },
  /** Connects or disconnects the network between phone and receiver. */
  connect(isInReach: boolean) {
    castingOf(phone).isInReach = isInReach
    if (!isInReach) endSession(phone, false, phone.os === 'ios' ? 'Network connection error' : 'NETWORK_ERROR')
  },
  isConnected: () => castingOf(phone).device !== null,
  /** In seconds. */
  getPosition() {
    const {media} = castingOf(phone)
    return media ? secondsOf(media) : 0
  },
})

/** Presses the system's cast button. */
export async function chooseReceiver(phone: Phone): Promise<void> {
  if (castingOf(phone).device) {
    if ((await choose(phone, 'Connected', ['Stop casting', 'Cancel'])) === 'Stop casting') endSession(phone, true)
    return
  }
  const receiver = await choose(phone, 'Cast to', [...RECEIVERS, 'Cancel'])
  if (receiver !== 'Cancel') startSession(phone, receiver)
}

const sessions = (phone: Phone) => ({
  ...events,
  SESSION_STARTING: 'cast.starting',
  SESSION_STARTED: 'cast.started',
  SESSION_START_FAILED: 'cast.startFailed',
  SESSION_SUSPENDED: 'cast.suspended',
  SESSION_RESUMED: 'cast.resumed',
  SESSION_ENDED: 'cast.ended',
  getCurrentCastSession: () => phone.engine.promise(Promise.resolve(castingOf(phone).device ? session.session : null)),
  async startSession(device: string) {
    const isInReach = castingOf(phone).isInReach && RECEIVERS.includes(device)
    if (isInReach) startSession(phone, device)
    return isInReach
  },
  async endCurrentSession(isStopped: boolean) {
    endSession(phone, isStopped)
  },
})

function remoteMedia(phone: Phone) {
  let clock: NodeJS.Timeout | undefined
  const change = async (to: Partial<Media>) => {
    const {media} = castingOf(phone)
    if (!media) throw new Error('No media session is available')
    play(phone, {...media, position: secondsOf(media), at: Date.now(), ...to})
  }
  const emitProgress = () => {
    const {media} = castingOf(phone)
    if (media) phone.emit('cast.progress', [secondsOf(media), media.request.mediaInfo.streamDuration ?? 0])
  }
  const asEnginePromise =
    <Args extends unknown[], Value>(work: (...args: Args) => Promise<Value>) =>
    (...args: Args) =>
      phone.engine.promise(work(...args))
  return {
    ...events,
    MEDIA_STATUS_UPDATED: 'cast.status',
    MEDIA_PROGRESS_UPDATED: 'cast.progress',
    setProgressUpdateInterval(seconds: number) {
      phone.engine.cancel(clock as never)
      clock = (seconds ? phone.engine.later(emitProgress, seconds * 1000, true) : undefined) as never
    },
    getMediaStatus: asEnginePromise(async () => statusOf(castingOf(phone).media)),
    getStreamPosition: asEnginePromise(async () => {
      const {media} = castingOf(phone)
      return media && secondsOf(media)
    }),
    loadMedia: asEnginePromise(async (mediaRequest: Loose) => {
      const {startTime = 0, playbackRate = 1, autoplay = true} = mediaRequest
      play(phone, {request: mediaRequest, position: startTime, at: Date.now(), rate: playbackRate})
      await new Promise(resolve => setTimeout(resolve, 50))
      await change({playerState: autoplay ? 'playing' : 'paused'})
    }),
    play: asEnginePromise(() => change({playerState: 'playing'})),
    pause: asEnginePromise(() => change({playerState: 'paused'})),
    seek: asEnginePromise(({position}: {position: number}) => change({position})),
    setPlaybackRate: asEnginePromise((rate: number) => change({rate})),
  }
}

const sharing = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    shareAsync(address: string) {
      phone.opened.push(address)
      return phone.engine.promise(Promise.resolve())
    },
  })

const storeReview = (phone: Phone) =>
  Object.assign(new phone.engine.classes.NativeModule(), {
    isAvailableAsync: () => phone.engine.promise(Promise.resolve(true)),
    requestReview() {
      phone.opened.push('store:review')
      return phone.engine.promise(Promise.resolve())
    },
  })

export const outside: StandIns = {
  ExpoSharing: sharing,
  ExpoStoreReview: storeReview,
  RNGoogleSignin: google,
  ExpoAppleAuthentication: appleOnIos,
  RNAppleAuthModuleAndroid: appleOnAndroid,
  RNGCSessionManager: sessions,
  RNGCRemoteMediaClient: remoteMedia,
  RNGCCastSession: phone => ({...events, getCastDevice: () => phone.engine.promise(Promise.resolve({deviceId: castingOf(phone).device}))}),
  RNGCCastContext: () => events,
  RNGCDiscoveryManager: () => events,
  RNGCCastChannel: () => events,
}
