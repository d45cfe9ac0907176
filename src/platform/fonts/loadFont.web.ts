import type {LoadFont} from './contract'

/** Doesn't use expo-font: that adds each font to one style sheet, which makes the browser fetch all fonts again. */
export const loadFont: LoadFont = async (family, file) => {
  document.fonts.add(await new FontFace(family, `url(${JSON.stringify(file)})`).load())
}
