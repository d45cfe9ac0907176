import type {LoadFont} from './contract'

/** Browsers load fonts themselves. With expo-font the first script would be 28 KB larger. */
export const loadFont: LoadFont = async (family, file) => {
  document.fonts.add(await new FontFace(family, `url(${JSON.stringify(file)})`).load())
}
