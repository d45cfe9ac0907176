import {info, warn} from '#/core/logger/logger'
import {
  ERROR_SIGNUP_VALIDATION,
  ERROR_TYPE_EMAIL_FORMAT_INVALID,
  ERROR_TYPE_INVALID_PASSWORD,
  ERROR_TYPE_SIGNIN,
  ERROR_TYPE_SIGNIN_DEFAULT,
  ERROR_TYPE_SIGNIN_NETWORK_ERROR,
  ERROR_TYPE_SIGNIN_RESET_REQUIRED,
  ERROR_TYPE_SIGNUP_DEFAULT,
  ERROR_TYPE_SIGNUP_INVALID,
} from './validation'

// Maps the user pool's errors to the error types that the screens show.

const ERROR_CODE_NETWORK = 'NetworkError'
const ERROR_CODE_USERNAME_EXISTS = 'UsernameExistsException'
const ERROR_CODE_INVALID_PASSWORD = 'InvalidPasswordException'
const ERROR_CODE_INVALID_PARAMETER = 'InvalidParameterException'
const ERROR_CODE_USER_LAMBDA_VALIDATON = 'UserLambdaValidationException'
const ERROR_MESSAGE_INVALID_EMAIL = 'Invalid email address format.'
const ERROR_USER_ANOTHER_EMAIL = 'PreSignUp failed with error use_another_email.'

type Failure = {code?: string; message?: string} | null | undefined

/** The e-mail address already has an account. */
export const isEmailTaken = (failure: unknown) => (failure as Failure)?.code === ERROR_CODE_USERNAME_EXISTS
/** The response was lost, so the request may have succeeded. */
export const isNetworkError = (failure: unknown) => (failure as Failure)?.code === ERROR_CODE_NETWORK

export function getSignInError(failure: unknown) {
  switch ((failure as Failure)?.code) {
    case 'NotAuthorizedException':
      return ERROR_TYPE_SIGNIN
    case 'PasswordResetRequiredException':
      return ERROR_TYPE_SIGNIN_RESET_REQUIRED
    case ERROR_CODE_NETWORK:
      return ERROR_TYPE_SIGNIN_NETWORK_ERROR
    default:
      return ERROR_TYPE_SIGNIN_DEFAULT
  }
}

export function getSignUpError(failure: unknown) {
  const {code, message} = (failure as Failure) ?? {}
  if (code === ERROR_CODE_USERNAME_EXISTS) {
    info('Sign Up Attempt Failed', failure)
    return ERROR_TYPE_SIGNUP_INVALID
  }
  if (code === ERROR_CODE_INVALID_PASSWORD) {
    info('Sign Up Invalid Password', failure)
    return ERROR_TYPE_INVALID_PASSWORD
  }
  if (code === ERROR_CODE_INVALID_PARAMETER && message === ERROR_MESSAGE_INVALID_EMAIL) {
    info('Sign Up Invalid Email', failure)
    return ERROR_TYPE_EMAIL_FORMAT_INVALID
  }
  if (code === ERROR_CODE_USER_LAMBDA_VALIDATON && message === ERROR_USER_ANOTHER_EMAIL) {
    info('Sign Up failed with error use_another_email', failure)
    return ERROR_SIGNUP_VALIDATION
  }
  if (code === ERROR_CODE_USER_LAMBDA_VALIDATON) {
    info('Sign up failed with UserLambdaValidationException', failure)
    return ERROR_CODE_USER_LAMBDA_VALIDATON
  }
  warn('Sign Up Error', failure)
  return ERROR_TYPE_SIGNUP_DEFAULT
}

export type SignInError = ReturnType<typeof getSignInError>
export type SignUpError = ReturnType<typeof getSignUpError>
