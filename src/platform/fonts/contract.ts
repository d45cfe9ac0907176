/** The import of a font file: an asset id on phones, a URL in a browser. */
export type FontFile = number | string

export type LoadFont = (family: string, file: FontFile) => Promise<void>
