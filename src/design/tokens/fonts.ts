import {phone} from '#/platform/phone/phone'

export const DEFAULT_FONT =
  phone.os === 'ios'
    ? {
        FONT_100: 'Roboto-Thin',
        FONT_300: 'Roboto-Light',
        FONT_400: 'Roboto-Regular',
        FONT_500: 'Roboto-Medium',
        FONT_700: 'Roboto-Bold',
        FONT_900: 'Roboto-Black',
      }
    : {
        FONT_100: 'Roboto-Thin-100',
        FONT_300: 'Roboto-Light-300',
        FONT_400: 'Roboto-Regular-400',
        FONT_500: 'Roboto-Medium-500',
        FONT_700: 'Roboto-Bold-700',
        FONT_900: 'Roboto-Black-900',
      }

export const CONDENSED_FONT = {
  CONDENSED_100: 'RobotoCondensed-Thin',
  CONDENSED_200: 'RobotoCondensed-ExtraLight',
  CONDENSED_300: 'RobotoCondensed-Light',
  CONDENSED_400: 'RobotoCondensed-Regular',
  CONDENSED_500: 'RobotoCondensed-Medium',
  CONDENSED_600: 'RobotoCondensed-SemiBold',
  CONDENSED_700: 'RobotoCondensed-Bold',
  CONDENSED_800: 'RobotoCondensed-ExtraBold',
  CONDENSED_900: 'RobotoCondensed-Black',
}

// Display font of the listening statistics.
export const FIELD_GOTHIC = {
  NO_16: 'BrimolaGothic-No16',
  NO_17: 'BrimolaGothic-No17',
  NO_36: 'BrimolaGothic-No36',
  NO_27: 'BrimolaGothic-No27',
  NO_76: 'BrimolaGothic-No76',
  NO_77: 'BrimolaGothic-No77',
}

/** The default `maxFontSizeMultiplier`. */
export const MAX_FONT_SCALE = 1.5
