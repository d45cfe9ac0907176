declare module '*.png' {
  const asset: number
  export default asset
}
declare module '*.jpg' {
  const asset: number
  export default asset
}
declare module '*.gif' {
  const asset: number
  export default asset
}
declare const __DEV__: boolean

declare module '*/tools/bundles.mjs' {
  export const freshPages: () => Promise<boolean>
  export const freshPhones: () => Promise<boolean>
}
declare module 'react-native-web' {
  /** Schedules the work of lists. With a deadline, in milliseconds, it doesn't wait until the browser is idle. */
  export const InteractionManager: {setDeadline: (deadline: number) => void}
  /** Creates a DOM element that accepts React Native's styles and accessibility props. */
  export const unstable_createElement: (name: string, props: object) => import('react').ReactElement
}
