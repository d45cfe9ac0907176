import {useContext, useState} from 'react'
import {signIn} from '#/accounts/session/signIn'
import {
  ERROR_TYPE_EMAIL_FORMAT_INVALID,
  ERROR_TYPE_SIGNIN,
  ERROR_TYPE_SIGNIN_DEFAULT,
  ERROR_TYPE_SIGNIN_RESET_REQUIRED,
  isValidEmail,
  PLACEHOLDER_PASSWORD,
  validateInputs,
} from '#/accounts/session/validation'
import {ENV_NAME} from '#/core/env'
import {openUrl} from '#/core/openUrl'
import {removeSpaces} from '#/core/text'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {signinResetRequiredAlert} from '#/design/alerts'
import type {ErrorState} from '#/design/form/Field'
import {useDisabledBackButton} from '#/design/form/useDisabledBackButton'
import {useErrorMessage} from '#/design/form/useErrorMessage'
import {useSubmit} from '#/design/form/useSubmit'
import {ToastContext} from '#/design/toasts/contexts'

type PasswordSignIn = {
  email: string
  setEmail: (email: string) => void
  /** For analytics. */
  screenName: string
  /** Called before the request is sent. */
  onSubmit?: () => void
  onForgotten?: () => void
  onSignedIn: (username: string) => void
}

/** State, validation and submit handler of a form with an e-mail address and a password. */
export function usePasswordSignIn({email, setEmail, screenName, onSubmit, onForgotten, onSignedIn}: PasswordSignIn) {
  const dispatch = useAppDispatch()
  const {showToastNotification} = useContext(ToastContext)
  const invalidFormat = useErrorMessage(ERROR_TYPE_EMAIL_FORMAT_INVALID)
  const missingPassword = useErrorMessage(PLACEHOLDER_PASSWORD)
  const failed = useErrorMessage(ERROR_TYPE_SIGNIN_DEFAULT)
  const resetPage = useAppSelector(state => (state.config.forgot_password_urls as Record<string, string> | undefined)?.[ENV_NAME])

  const [password, setPassword] = useState('')
  const [emailError, setEmailError] = useState<ErrorState>(false)
  const [passwordError, setPasswordError] = useState<ErrorState>(false)
  const [isRefused, setIsRefused] = useState(false)

  const showRefusal = (refused: boolean) => {
    setIsRefused(refused)
    setEmailError(refused)
    setPasswordError(refused)
  }

  const editEmail = (text: string) => {
    setEmail(removeSpaces(text))
    if (isRefused) showRefusal(false)
    else if (emailError && isValidEmail(text)) setEmailError(false)
  }

  const editPassword = (text: string) => {
    setPassword(removeSpaces(text))
    if (isRefused) showRefusal(false)
    else setPasswordError(false)
  }

  const resetForgottenPassword = () => {
    trackEvent(EVENTS.LOGIN_FORGOT_PASSWORD, {screen_name: screenName})
    onForgotten?.()
    openUrl(resetPage)
  }

  const check = () =>
    validateInputs({
      email,
      password,
      handleEmailError: () => setEmailError(invalidFormat ?? true),
      handlePasswordError: () => setPasswordError(missingPassword ?? true),
    })

  const send = async () => {
    showRefusal(false)
    onSubmit?.()
    const username = email.trim().toLowerCase()
    const result = await dispatch(signIn({username, password: password.trim()}))
    if (!('error' in result)) {
      onSignedIn(username)
      return true
    }
    trackEvent(EVENTS.LOGIN_AUTH_FAILURE, {screen_name: screenName})
    if (result.error === ERROR_TYPE_SIGNIN) showRefusal(true)
    else if (result.error === ERROR_TYPE_SIGNIN_RESET_REQUIRED) signinResetRequiredAlert(resetForgottenPassword)
    else showToastNotification({text: failed ?? '', type: 'error', key: email})
    return false
  }

  const {isBusy, refusals, submit} = useSubmit({check, send})
  useDisabledBackButton(isBusy)
  return {email, password, emailError, passwordError, isRefused, isBusy, refusals, editEmail, editPassword, submit, resetForgottenPassword}
}

export type PasswordSignInForm = ReturnType<typeof usePasswordSignIn>
