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

const fontFiles: Record<string, FontFile | undefined> = {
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

// Text inputs and navigators render text without `useFont`. Their fonts load in the background, after those of the first screen.
const backgroundFonts = [
  ...Object.values(DEFAULT_FONT).filter(family => family !== DEFAULT_FONT.FONT_100),
  CONDENSED_FONT.CONDENSED_400,
  CONDENSED_FONT.CONDENSED_600,
  CONDENSED_FONT.CONDENSED_700,
]

// After this, render text in the system font rather than not at all.
const TIMEOUT_MS = 3000

const loads = new Map<string, Promise<void>>()
const settled = new Set<string>()

async function load(family: string, file: FontFile) {
  try {
    await Promise.race([loadFont(family, file), new Promise(resolve => setTimeout(resolve, TIMEOUT_MS))])
  } catch (failure) {
    warn(`loadFace ${family}`, {error: errorText(failure)})
  }
  settled.add(family)
}

let hasBackgroundLoadStarted = false
function loadBackgroundFonts() {
  if (hasBackgroundLoadStarted || settled.size < loads.size) return
  hasBackgroundLoadStarted = true
  afterPaint(() => {
    for (const family of backgroundFonts) void loadOnce(family)
  })
}

/** Loads a font once, and also resolves if that fails. */
function loadOnce(family: string): Promise<void> {
  const file = fontFiles[family]
  if (!file) return Promise.resolve()
  const promise = loads.get(family) ?? load(family, file)
  loads.set(family, promise)
  return promise
}

/** Text is hidden until its font has loaded, so start with the fonts of the first screens before these render. */
export function preloadFonts() {
  for (const family of [DEFAULT_FONT.FONT_300, CONDENSED_FONT.CONDENSED_400, CONDENSED_FONT.CONDENSED_700]) void loadOnce(family)
}

/** Returns whether the font is ready, and re-renders the component once it is. */
export function useFont(family = ''): boolean {
  const [, rerender] = useState('')
  const isReady = !fontFiles[family] || settled.has(family)
  useEffect(() => {
    if (isReady) return loadBackgroundFonts()
    return ifStillMounted(loadOnce(family), () => rerender(family))
  }, [family, isReady])
  return isReady
}
