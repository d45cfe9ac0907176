/** A label or a text; a plain one has to be the whole. */
export type Name = string | RegExp

/** What a listener does, sees and hears: in a browser and on both phones alike. `within` narrows it to what has this test id. */
export type Hands = {
  press(name: Name, within?: string): Promise<void>
  type(field: string, text: string): Promise<void>
  /** Looks for it, also further down the page. */
  see(name: Name, within?: string): Promise<void>
  /** It is not there, or no longer. */
  miss(name: Name, within?: string): Promise<void>
  back(): Promise<void>
  /** Listens until this second has been reached, and tells where the sound is. */
  hear(second: number): Promise<number>
  silence(): Promise<void>
  /** Ends the application and opens it again on the same device. */
  restart(): Promise<void>
}
