/** A label or text. A string must match completely. */
export type Name = string | RegExp

/** User actions and expectations that work in a browser and on both phones. `within` is the test id of a container. */
export type Hands = {
  press(name: Name, within?: string): Promise<void>
  type(field: string, text: string): Promise<void>
  /** Waits until it is visible, and scrolls to it if necessary. */
  see(name: Name, within?: string): Promise<void>
  /** Waits until it is not visible. */
  miss(name: Name, within?: string): Promise<void>
  back(): Promise<void>
  /** Waits until playback has reached this second, and returns the current position. */
  hear(second: number): Promise<number>
  /** Waits until nothing plays. */
  silence(): Promise<void>
  /** Kills the application and starts it again on the same device. */
  restart(): Promise<void>
}

/** From the welcome screen to Home. */
export async function signIn(me: Hands, address = 'free@example.com'): Promise<void> {
  await me.press("Let's Go!")
  await me.press('Sign In email')
  await me.type('Email Input', address)
  await me.press('Continue')
  await me.type('Password Input', 'Listen-1234')
  await me.press('Log In')
  await me.see('New & Featured')
}
