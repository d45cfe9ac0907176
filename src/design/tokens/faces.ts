import {LeagueGothic_400Regular} from '@expo-google-fonts/league-gothic/400Regular'
import {Oswald_400Regular} from '@expo-google-fonts/oswald/400Regular'
import {Oswald_500Medium} from '@expo-google-fonts/oswald/500Medium'
import {Oswald_600SemiBold} from '@expo-google-fonts/oswald/600SemiBold'
import {Roboto_100Thin} from '@expo-google-fonts/roboto/100Thin'
import {Roboto_300Light} from '@expo-google-fonts/roboto/300Light'
import {Roboto_400Regular} from '@expo-google-fonts/roboto/400Regular'
import {Roboto_500Medium} from '@expo-google-fonts/roboto/500Medium'
import {Roboto_700Bold} from '@expo-google-fonts/roboto/700Bold'
import {Roboto_900Black} from '@expo-google-fonts/roboto/900Black'
import {RobotoCondensed_100Thin} from '@expo-google-fonts/roboto-condensed/100Thin'
import {RobotoCondensed_200ExtraLight} from '@expo-google-fonts/roboto-condensed/200ExtraLight'
import {RobotoCondensed_300Light} from '@expo-google-fonts/roboto-condensed/300Light'
import {RobotoCondensed_400Regular} from '@expo-google-fonts/roboto-condensed/400Regular'
import {RobotoCondensed_500Medium} from '@expo-google-fonts/roboto-condensed/500Medium'
import {RobotoCondensed_600SemiBold} from '@expo-google-fonts/roboto-condensed/600SemiBold'
import {RobotoCondensed_700Bold} from '@expo-google-fonts/roboto-condensed/700Bold'
import {RobotoCondensed_800ExtraBold} from '@expo-google-fonts/roboto-condensed/800ExtraBold'
import {RobotoCondensed_900Black} from '@expo-google-fonts/roboto-condensed/900Black'
import {useEffect, useState} from 'react'
import {afterPaint} from '#/core/afterPaint'
import {errorText, warn} from '#/core/logger/logger'
import {ifStillMounted} from '#/platform/async/staleResponses'
import type {FontFile} from '#/platform/fonts/contract'
import {loadFont} from '#/platform/fonts/loadFont'
import {CONDENSED_FONT, DEFAULT_FONT, FIELD_GOTHIC} from './fonts'

const files: Record<string, FontFile | undefined> = {
  [DEFAULT_FONT.FONT_100]: Roboto_100Thin,
  [DEFAULT_FONT.FONT_300]: Roboto_300Light,
  [DEFAULT_FONT.FONT_400]: Roboto_400Regular,
  [DEFAULT_FONT.FONT_500]: Roboto_500Medium,
  [DEFAULT_FONT.FONT_700]: Roboto_700Bold,
  [DEFAULT_FONT.FONT_900]: Roboto_900Black,
  [CONDENSED_FONT.CONDENSED_100]: RobotoCondensed_100Thin,
  [CONDENSED_FONT.CONDENSED_200]: RobotoCondensed_200ExtraLight,
  [CONDENSED_FONT.CONDENSED_300]: RobotoCondensed_300Light,
  [CONDENSED_FONT.CONDENSED_400]: RobotoCondensed_400Regular,
  [CONDENSED_FONT.CONDENSED_500]: RobotoCondensed_500Medium,
  [CONDENSED_FONT.CONDENSED_600]: RobotoCondensed_600SemiBold,
  [CONDENSED_FONT.CONDENSED_700]: RobotoCondensed_700Bold,
  [CONDENSED_FONT.CONDENSED_800]: RobotoCondensed_800ExtraBold,
  [CONDENSED_FONT.CONDENSED_900]: RobotoCondensed_900Black,
  [FIELD_GOTHIC.NO_16]: LeagueGothic_400Regular,
  [FIELD_GOTHIC.NO_17]: LeagueGothic_400Regular,
  [FIELD_GOTHIC.NO_36]: LeagueGothic_400Regular,
  [FIELD_GOTHIC.NO_27]: Oswald_400Regular,
  [FIELD_GOTHIC.NO_76]: Oswald_500Medium,
  [FIELD_GOTHIC.NO_77]: Oswald_600SemiBold,
}

// Inputs and navigators draw text of their own and cannot wait for a face, so these follow once the first screen has its faces.
const soonNeeded = [
  ...Object.values(DEFAULT_FONT).filter(family => family !== DEFAULT_FONT.FONT_100),
  CONDENSED_FONT.CONDENSED_400,
  CONDENSED_FONT.CONDENSED_600,
  CONDENSED_FONT.CONDENSED_700,
]

// A text in a substitute face beats no text.
const PATIENCE_MS = 3000

const loads = new Map<string, Promise<void>>()
const settled = new Set<string>()

async function load(family: string, file: FontFile) {
  try {
    await Promise.race([loadFont(family, file), new Promise(resolve => setTimeout(resolve, PATIENCE_MS))])
  } catch (failure) {
    warn(`loadFace ${family}`, {error: errorText(failure)})
  }
  settled.add(family)
}

let isRestAsked = false
function askForRest() {
  if (isRestAsked || settled.size < loads.size) return
  isRestAsked = true
  afterPaint(() => {
    for (const family of soonNeeded) void loadFace(family)
  })
}

/** Loads a typeface once. Resolves after a failure too. */
export function loadFace(family: string): Promise<void> {
  const file = files[family]
  if (!file) return Promise.resolve()
  const started = loads.get(family) ?? load(family, file)
  loads.set(family, started)
  return started
}

/** Texts wait for their face. Those of the first screens are asked for before these are drawn. */
export function loadFirstFaces() {
  for (const family of [DEFAULT_FONT.FONT_300, CONDENSED_FONT.CONDENSED_400, CONDENSED_FONT.CONDENSED_700]) void loadFace(family)
}

/** Whether text of this family can be drawn; redraws the component when it can. */
export function useFace(family = ''): boolean {
  const [, redraw] = useState('')
  const isReady = !files[family] || settled.has(family)
  useEffect(() => {
    if (isReady) return askForRest()
    return ifStillMounted(loadFace(family), () => redraw(family))
  }, [family, isReady])
  return isReady
}
