/** What the bundler makes of a font's file: a number on phones, an address in a browser. */
export type FontFile = number | string

export type LoadFont = (family: string, file: FontFile) => Promise<void>
