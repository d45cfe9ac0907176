import {isAutomation} from '#/core/env'

export const AccessibilityRole = {
  ALERT: 'alert',
  BUTTON: 'button',
  ADJUSTABLE: 'adjustable',
  CHECKBOX: 'checkbox',
  COMBOBOX: 'combobox',
  HEADER: 'header',
  IMAGE: 'image',
  IMAGEBUTTON: 'imagebutton',
  KEYBOARDKEY: 'keyboardkey',
  LINK: 'link',
  LIST: 'list',
  MENU: 'menu',
  MENUBAR: 'menubar',
  MENUITEM: 'menuitem',
  NONE: 'none',
  PROGRESSBAR: 'progressbar',
  RADIO: 'radio',
  RADIOGROUP: 'radiogroup',
  SCROLLBAR: 'scrollbar',
  SEARCH: 'search',
  SPINBUTTON: 'spinbutton',
  SUMMARY: 'summary',
  SWITCH: 'switch',
  TAB: 'tab',
  TABLIST: 'tablist',
  TEXT: 'text',
  TIMER: 'timer',
  // ARIA has no such role: there it is a button.
  TOGGLEBUTTON: typeof document === 'undefined' ? 'togglebutton' : 'button',
  TOOLBAR: 'toolbar',
} as const

const OPENS_WEB_PAGE = 'Opens Web Page'

export const AccessibilityHints = {
  SUPPORT: OPENS_WEB_PAGE,
  PRIVACY_POLICY: OPENS_WEB_PAGE,
  TERMS_OF_SERVICE: OPENS_WEB_PAGE,
  THIRD_PARTY_SOFTWARE: OPENS_WEB_PAGE,
  PRIVACY_PREFERENCES: OPENS_WEB_PAGE,
  ACCESSIBILITY: OPENS_WEB_PAGE,
  LOG_OUT: 'Logs you out of the app',
} as const

export const AccessibilityActions = {
  MAGICTAP: 'magictap',
  ESCAPE: 'escape',
  ACTIVATE: 'activate',
  INCREMENT: 'increment',
  DECREMENT: 'decrement',
  LONGPRESS: 'longpress',
} as const

export const ImportantForAccessibility = {
  NO: 'no',
  AUTO: 'auto',
  YES: 'yes',
  NO_HIDE_DESCENDANTS: 'no-hide-descendants',
  /** Hides the children from screen readers, but not from test automation. */
  IF_NO_AUTOMATION_THEN_NO_HIDE_DESCENDANTS: isAutomation ? 'auto' : 'no-hide-descendants',
} as const

export type Importance = (typeof ImportantForAccessibility)[keyof typeof ImportantForAccessibility]

/** Props for `importantForAccessibility`, with `aria-hidden` as the equivalent in a browser. */
export const importance = (value: Importance) => ({
  importantForAccessibility: value,
  'aria-hidden': value === ImportantForAccessibility.NO_HIDE_DESCENDANTS || undefined,
})
