import {carPicture, nowPlaying} from '../devices/carScreen'
import type {AutoState, Control, Device, Line} from '../devices/contract'
import {createDevice} from '../devices/device'
import {createListeners} from '../listeners'
import {phoneDevice, restart} from '../phone/phoneDevice'
import {systemDialog} from '../systemDialog'
import {AndroidAutoModule, BrimolaAndroidAuto} from './androidAuto'
import type {AndroidAutoItem, AndroidAutoStart, BrimolaAndroidAutoModule} from './contract'

const names = BrimolaAndroidAuto.getConstants()
const ROOTS: AndroidAutoItem[] = [
  {id: names.AA_HOME, title: 'Home', extras: {type: names.AA_HOME}},
  {id: names.AA_LIBRARY, title: 'My Shows', extras: {type: names.AA_LIBRARY}},
  {id: names.AA_DOWNLOADS, title: 'Downloads', extras: {type: names.AA_DOWNLOADS}},
]

type List = {children: AndroidAutoItem[]; extras: {nextToken?: string | null}}

let session: 'none' | 'signed-out' | 'signed-in' = 'none'
let lists = new Map<string, List>()
let path: AndroidAutoItem[] = [] // from a root to the node on the screen
let curPage = 0
let isWaiting = false

const events = createListeners<[name: unknown, payload: Record<string, unknown>]>()
const emit = (name: string, payload: object) => queueMicrotask(() => events.notify(name, {...payload}))

/** Each event contains the `extras` that the application sent with the node and with its list. */
const emitForNode = (node: AndroidAutoItem, mode: string) => {
  const {type} = {type: '', ...node.extras}
  emit(names.TREE_ITEM_SELECTED, {...node.extras, ...lists.get(node.id)?.extras, type, id: node.id, mode, curPage})
}

function requestChildren(node: AndroidAutoItem) {
  isWaiting = true
  emitForNode(node, names.NEEDS_DATA)
}

function open(to: AndroidAutoItem[]) {
  path = to
  curPage = 0
  isWaiting = false
  const node = path.at(-1)
  if (node) {
    emitForNode(node, names.SELECTED)
    if (!lists.has(node.id)) requestChildren(node)
  }
  autoDevice.rerender()
}

function openMore(node: AndroidAutoItem) {
  if (isWaiting) return
  curPage++
  emitForNode(node, names.SELECTED)
  requestChildren(node)
  autoDevice.rerender()
}

/** Clears all lists and requests the visible one again. */
function reload() {
  lists = new Map()
  curPage = 0
  if (!autoDevice.state.connected || session !== 'signed-in') path = []
  else if (path.length === 0) path = ROOTS.slice(0, 1)
  const node = path.at(-1)
  if (node) requestChildren(node)
  autoDevice.rerender()
}

function changeChildren(change: (child: AndroidAutoItem) => AndroidAutoItem, listId?: string) {
  for (const [id, list] of lists) if (listId === undefined || id === listId) lists.set(id, {...list, children: list.children.map(change)})
  autoDevice.rerender()
}

const browseTree: Omit<BrimolaAndroidAutoModule, 'getConstants'> = {
  on: (event, cb) => events.add((name, payload) => name === event && cb(payload)),
  init({isLoggedIn}) {
    session = isLoggedIn ? 'signed-in' : 'signed-out'
    reload()
  },
  goOffline() {
    path = path.slice(0, 1)
    reload()
  },
  destroy() {
    session = 'none'
    reload()
  },
  minimizeApp: () => phoneDevice.set({appState: 'background'}),
  addChildrenToId({targetId, children, concat = false, extras}) {
    const before = concat ? lists.get(targetId) : undefined
    lists.set(targetId, {children: [...(before?.children ?? []), ...children], extras: extras ?? before?.extras ?? {}})
    if (targetId === path.at(-1)?.id) {
      isWaiting = false
      if (!before) curPage = 0
    }
    autoDevice.rerender()
  },
  removeChildrenFromId({targetId}) {
    lists.delete(targetId)
    const node = path.at(-1)
    if (node?.id === targetId) requestChildren(node)
    autoDevice.rerender()
  },
  replaceChild: ({targetId, child}) => changeChildren(other => (other.id === child.id ? child : other), targetId),
  findAndUpdateChild: (id, change) => changeChildren(other => (other.id === id ? {...other, ...change} : other)),
}

// ---- The car's screen

function press(node: AndroidAutoItem) {
  if (node.flag === names.PLAYABLE) emit(names.EPISODE_SELECTED, {...node.extras, id: node.id})
  else open([...path, node])
}

function renderScreen(): Line[] {
  if (!autoDevice.state.connected) return []
  const node = path.at(-1)
  if (!node) return [{text: session === 'signed-out' ? 'Sign in to Brimola on your phone' : 'Brimola is not ready yet', look: 'message'}]
  const tabs = ROOTS.map((root): Line => ({text: root.title ?? '', look: 'tab', on: root.id === path[0]?.id, press: () => open([root])}))
  const rows = (lists.get(node.id)?.children ?? []).map(
    (child): Line => ({text: child.title ?? '', detail: child.subtitle, picture: carPicture(child.uri, autoDevice.rerender), press: () => press(child)}),
  )
  const title: Line[] = path.length > 1 ? [{text: node.title ?? '', look: 'heading'}] : []
  const note: Line[] = isWaiting ? [{text: 'Loading…', look: 'message'}] : rows.length === 0 ? [{text: 'Nothing here', look: 'message'}] : []
  return [...tabs, ...title, ...rows, ...note]
}

const playback = (word: string, command: string, more?: () => object): Control => ({
  word,
  press: () => emit(names.PLAYBACK_EVENT, {[names.PLAYBACK_EVENT]: command, ...more?.()}),
})

function setConnected(connected: boolean) {
  if (connected === autoDevice.state.connected) return
  autoDevice.set({connected})
  reload()
}

export const autoDevice: Device<AutoState> = createDevice('auto', {
  initial: () => ({connected: false, permitted: true, launches: false, position: '60'}),
  only: 'android',
  shown: ({connected, permitted}) => ({connected, 'draws over others': permitted}),
  controls() {
    const {connected, permitted, position} = autoDevice.state
    const node = path.at(-1)
    const inCar: Control[] = [
      {word: 'screen', lines: renderScreen()},
      {word: 'up', press: () => path.length > 1 && open(path.slice(0, -1))},
      ...(node && lists.get(node.id)?.extras.nextToken ? [{word: 'more', press: () => openMore(node)}] : []),
      {word: 'playing', lines: [nowPlaying()]},
      playback('previous', names.SKIP_TO_PREV),
      playback('play', names.PLAY),
      playback('pause', names.PAUSE),
      playback('next', names.SKIP_TO_NEXT),
      {word: 'position', value: position, type: text => autoDevice.set({position: text})},
      playback('seek', names.SEEK_TO, () => ({[names.SEEK_POS]: Number(autoDevice.state.position)})),
    ]
    return [
      {word: 'connect', on: connected, press: () => setConnected(true)},
      {word: 'disconnect', press: () => setConnected(false)},
      {word: 'permission', on: permitted, press: () => autoDevice.set({permitted: !permitted})},
      {
        word: 'launch',
        press() {
          autoDevice.set({connected: true, launches: true})
          restart()
        },
      },
      ...(connected ? inCar : []),
    ]
  },
})

const askPermission = () =>
  systemDialog({
    title: 'Display over other apps',
    message: 'Brimola',
    buttons: [
      {text: 'Allow', onPress: () => autoDevice.set({permitted: true})},
      {text: 'Don’t allow', onPress: () => autoDevice.set({permitted: false})},
    ],
  })

/** Replaces the no-ops by the simulated car, which may also have started the application. */
export function installAndroidAuto() {
  const isStartedByCar = autoDevice.state.launches
  if (isStartedByCar) autoDevice.set({launches: false})
  const start: Partial<AndroidAutoStart> = {
    wasAppStartedFromAndroidAuto: () => isStartedByCar,
    getDrawOverAppsPermission: async () => autoDevice.state.permitted,
    askDrawOverAppsPermission: () => void askPermission(),
  }
  Object.assign(BrimolaAndroidAuto, browseTree)
  Object.assign(AndroidAutoModule, start)
}
