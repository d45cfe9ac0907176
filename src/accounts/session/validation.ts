// Each error type is also the key of its message in `config.error_messages`.

export const ERROR_TYPE_SIGNIN = 'signin_invalid'
export const ERROR_TYPE_SIGNIN_DEFAULT = 'signin_default'
/** Has no message: an alert links to the reset page. */
export const ERROR_TYPE_SIGNIN_RESET_REQUIRED = 'signin_reset_required'
export const ERROR_TYPE_SIGNIN_NETWORK_ERROR = 'signin_network_error'
export const ERROR_TYPE_SIGNUP_NAME = 'signup_invalid_name'
export const ERROR_TYPE_EMAIL_FORMAT_INVALID = 'invalid_email_format'
export const ERROR_TYPE_SIGNUP_INVALID = 'signup_invalid'
export const ERROR_TYPE_INVALID_PASSWORD = 'invalid_password_format'
export const ERROR_TYPE_SIGNUP_DEFAULT = 'signup_default'
export const ERROR_SIGNUP_VALIDATION = 'signup_validation_error'

export const PLACEHOLDER_EMAIL = 'placeholder_email'
export const PLACEHOLDER_PASSWORD = 'placeholder_password'
export const PLACEHOLDER_SIGNUP_EMAIL = 'placeholder_signup_email'
export const PLACEHOLDER_SIGNUP_PASSWORD = 'placeholder_signup_password'

const MIN_SIGNUP_PASSWORD_LENGTH = 8

/** Loose on purpose: the server does the real validation. */
export const isValidEmail = (email: string): boolean => /\S+@\S+\.\S+/.test(email)
const isValidPassword = (password?: string | null): boolean => Boolean(password)
const isValidSignUpPassword = (password?: string | null): boolean => (password?.length ?? 0) >= MIN_SIGNUP_PASSWORD_LENGTH
export const isValidName = (name: string): boolean => name.length > 0

type Inputs = {
  email?: string
  password?: string
  isSignUp?: boolean
  handleEmailError?: () => void
  handlePasswordError?: () => void
}

/** Validates the fields that are passed, and calls the handler of each invalid one. */
export function validateInputs({email, password, isSignUp = false, handleEmailError, handlePasswordError}: Inputs): boolean {
  const isEmailValid = email === undefined || isValidEmail(email)
  const isPasswordValid = password === undefined || (isSignUp ? isValidSignUpPassword(password) : isValidPassword(password))
  if (!isEmailValid) handleEmailError?.()
  if (!isPasswordValid) handlePasswordError?.()
  return isEmailValid && isPasswordValid
}

/** Emoji with their joiners, skin tones and enclosing marks, but no letters of any script. */
const regexEmoji = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\p{Emoji_Modifier}|[\u200D\uFE0E\uFE0F]|\u20E3|[\u{E0020}-\u{E007F}]/gu

/** Cleans a name while it is typed: no leading white space, no emoji. */
export const stripName = (name: string): string => name.trimStart().replace(regexEmoji, '')
