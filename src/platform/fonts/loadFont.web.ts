import type {LoadFont} from './contract'

/** The toolkit writes each face into one style sheet, after which the browser fetches all of them again. */
export const loadFont: LoadFont = async (family, file) => {
  document.fonts.add(await new FontFace(family, `url(${JSON.stringify(file)})`).load())
}
