import {carPicture, nowPlaying} from '../devices/carScreen'
import type {CarPlayState, Device, Line} from '../devices/contract'
import {createDevice} from '../devices/device'
import {createListeners} from '../listeners'
import {phoneDevice} from '../phone/phoneDevice'
import {AlertTemplate, CarPlay, ListTemplate, listChanges, NowPlayingTemplate, TabBarTemplate, type Template} from './carplay'
import type {CarPlayModule, ConnectedCar, Row} from './contract'

// The real system's limits for audio apps.
const MAX_DEPTH = 5
const MAX_TABS = 4
const MAX_IMAGES = 8

const BUTTONS = {albumartist: 'Show', playbackSpeed: 'Speed', upnext: 'Up next', markAsPlayed: 'Mark as played', skipToNext: 'Next'}

type Pushed = ListTemplate | NowPlayingTemplate

// The root template can be set before a car connects. Pushed templates are lost when it disconnects.
let root: ListTemplate | TabBarTemplate | null = null
let tab = 0
let pushed: Pushed[] = []
let alert: AlertTemplate | null = null
let visible: Pushed | null = null
let hasButtons = false

const onConnect = new Set<(car: ConnectedCar) => void>()
const onDisconnect = new Set<() => void>()
const buttonPresses = createListeners<[{button: string}]>()

const refuse = (why: string) => {
  throw new Error(`CarPlay: ${why}`)
}

const bottom = () => (root instanceof TabBarTemplate ? (root.config.templates[tab] ?? null) : root)

/** Like the real system, calls `onDidAppear` asynchronously, each time a template becomes visible. */
function show() {
  const now = carPlayDevice.state.connected ? (pushed.at(-1) ?? bottom()) : null
  if (now !== visible) {
    visible = now
    if (now) queueMicrotask(() => now.config.onDidAppear?.())
  }
  carPlayDevice.rerender()
}

function pop(to: number) {
  pushed = pushed.slice(0, Math.max(to, 0))
  show()
}

const notifyConnected = () =>
  queueMicrotask(() => {
    const {connected, width, items} = carPlayDevice.state
    if (connected) for (const cb of [...onConnect]) cb({width: Number(width), maximumListItemCount: Number(items)})
  })

const headUnit: Omit<CarPlayModule<Template, AlertTemplate>, 'connected' | 'platformAndVersionSupported'> = {
  setRootTemplate(template) {
    if (template instanceof AlertTemplate || template instanceof NowPlayingTemplate) return refuse('only a list or a tab bar can be the root')
    if (template instanceof TabBarTemplate && template.config.templates.length > MAX_TABS) refuse(`a tab bar has room for ${MAX_TABS} tabs`)
    root = template
    tab = 0
    pop(0)
  },
  pushTemplate(template) {
    if (!carPlayDevice.state.connected) return
    if (template instanceof AlertTemplate || template instanceof TabBarTemplate) return refuse('only a list or the now-playing screen can be pushed')
    if (template === bottom() || pushed.includes(template)) refuse('this template is open already')
    if (template instanceof NowPlayingTemplate && pushed.some(other => other instanceof NowPlayingTemplate)) refuse('there is one now-playing screen')
    if (pushed.length + 1 >= MAX_DEPTH) refuse(`at most ${MAX_DEPTH} templates lie upon each other`)
    pushed = [...pushed, template]
    show()
  },
  popTemplate: () => pop(pushed.length - 1),
  popToRootTemplate: () => pop(0),
  presentTemplate(template) {
    alert = template // only one at a time
    show()
  },
  dismissTemplate() {
    alert = null
    show()
  },
  registerOnConnect: cb => void onConnect.add(cb),
  registerOnDisconnect: cb => void onDisconnect.add(cb),
  unregisterOnConnect: cb => void onConnect.delete(cb),
  unregisterOnDisconnect: cb => void onDisconnect.delete(cb),
  bridge: {
    checkForConnection: notifyConnected,
    initializeNowPlayingTemplate() {
      hasButtons = true
      carPlayDevice.rerender()
    },
    updateListTemplateEmptyMessage(idPrefix, texts) {
      const lists = [...(root instanceof TabBarTemplate ? root.config.templates : [root]), ...pushed]
      const list = lists.find(template => template instanceof ListTemplate && template.config.id.startsWith(idPrefix))
      if (list) Object.assign(list.config, texts)
      carPlayDevice.rerender()
    },
  },
  emitter: {addListener: (_, cb) => ({remove: buttonPresses.add(cb)})},
}

function setConnected(connected: boolean) {
  if (connected === carPlayDevice.state.connected) return
  carPlayDevice.set({connected})
  CarPlay.connected = connected
  if (connected) notifyConnected()
  else {
    pushed = []
    alert = null
    for (const cb of [...onDisconnect]) cb()
  }
  show()
}

// ---- The car's screen

const pictureOf = (image?: object) => carPicture((image as {uri?: string} | undefined)?.uri, carPlayDevice.rerender)

function renderRow(row: Row, index: number, select: (row: Row & {index: number}) => void): Line[] {
  const line: Line = {text: row.text, detail: row.detailText, picture: pictureOf(row.image), press: () => select({...row, index})}
  if (row.listType !== 'ListImageRowItem') return [{...line, on: row.symbol ? true : undefined}]
  const images = (row.listImageRowImages ?? []).slice(0, MAX_IMAGES).map(({image}, imageIndex): Line => {
    const item = {...row, ...row.metadata?.[imageIndex]}
    return {text: item.text, picture: pictureOf(image), look: 'tile', press: () => select({...item, index: imageIndex})}
  })
  return [{...line, picture: undefined}, ...images]
}

function renderList({config}: ListTemplate): Line[] {
  const {title, sections, emptyViewTitleVariants = [], emptyViewSubtitleVariants = [], onItemSelect} = config
  let room = Number(carPlayDevice.state.items)
  const rows = sections.flatMap(({header, items}) => {
    const fitting = items.slice(0, Math.max(room, 0)) // a car cuts off the rest
    room -= items.length
    const lines = fitting.flatMap((row, index) => renderRow(row, index, selected => onItemSelect?.(selected)))
    return header ? [{text: header, look: 'heading' as const}, ...lines] : lines
  })
  const empty: Line = {text: emptyViewTitleVariants[0] ?? '', detail: emptyViewSubtitleVariants[0], look: 'message'}
  return [{text: title, look: 'heading'}, ...(rows.length > 0 ? rows : [empty])]
}

function renderScreen(): Line[] {
  if (!carPlayDevice.state.connected) return []
  if (alert) return [{text: alert.config.titleVariants[0] ?? '', look: 'message'}]
  if (visible instanceof NowPlayingTemplate) return [{text: 'Now Playing', look: 'heading'}, nowPlaying()]
  const tabs = root instanceof TabBarTemplate && pushed.length === 0 ? root.config.templates : []
  const openTab = (index: number) => {
    tab = index
    show()
  }
  const bar = tabs.map(({config}, index): Line => ({text: config.title, look: 'tab', on: index === tab, press: () => openTab(index)}))
  return [...bar, ...(visible ? renderList(visible) : [])]
}

function goBack() {
  const top = pushed.at(-1)
  if (top instanceof ListTemplate && top.config.overrideBackButton) top.config.onBackButtonPressed?.()
  else pop(pushed.length - 1)
}

export const carPlayDevice: Device<CarPlayState> = createDevice('carplay', {
  initial: () => ({connected: false, width: '100', items: '12'}),
  only: 'ios',
  shown: ({connected}) => ({connected, ...(connected ? {depth: pushed.length + (root ? 1 : 0)} : null)}),
  controls() {
    const {connected, width, items} = carPlayDevice.state
    const buttons = Object.entries(BUTTONS).map(([button, text]) => ({word: `now-playing-${button}`, text, press: () => buttonPresses.notify({button})}))
    return [
      {word: 'connect', on: connected, press: () => setConnected(true)},
      {word: 'disconnect', press: () => setConnected(false)},
      ...(connected
        ? []
        : [
            {word: 'width', value: width, type: (text: string) => carPlayDevice.set({width: text})},
            {word: 'items', value: items, type: (text: string) => carPlayDevice.set({items: text})},
          ]),
      ...(connected ? [{word: 'previous', text: 'back', press: goBack}] : []),
      {word: 'screen', lines: renderScreen()},
      ...(hasButtons && visible instanceof NowPlayingTemplate ? buttons : []),
    ]
  },
})

/** Replaces the no-ops by the simulated car. */
export function installCarPlay() {
  const syncWithPhone = () =>
    Object.assign(CarPlay, {
      platformAndVersionSupported: phoneDevice.state.os === 'ios',
      connected: phoneDevice.state.os === 'ios' && carPlayDevice.state.connected,
    })
  Object.assign(CarPlay, headUnit)
  syncWithPhone()
  phoneDevice.onChange(syncWithPhone)
  listChanges.add(carPlayDevice.rerender)
}
