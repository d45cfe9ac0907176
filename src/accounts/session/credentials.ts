import {errorText, warn} from '#/core/logger/logger'
import {openUrl} from '#/core/openUrl'
import {getCurrentUser, updateCachedUserData, watchSignOut} from '#/data/session/currentUser'
import {alerts} from '#/platform/alerts/alerts'
import {toDay} from '#/platform/phone/date'
import {userPool} from '#/platform/userPool/userPool'

export {FederatedTokenSignInStatus as TokenSwapStatus} from '#/data/graphql/enums'

type OptionalDetails = {birthDate?: Date | null; gender?: string | null; phone?: string | null}

/** Returns whether the details were saved to the user's account. */
export async function updateUserAttributes({birthDate, gender, phone}: OptionalDetails): Promise<boolean> {
  const hasSignedOut = watchSignOut()
  try {
    if (!getCurrentUser()) throw new Error('No current user found')
    if (!birthDate && !gender && !phone) return true
    const details = {
      ...(birthDate && {birthdate: toDay(birthDate)}),
      ...(gender && {gender}),
      ...(phone && {phone_number: phone}),
    }
    await userPool.updateAttributes(details)
    const user = getCurrentUser()
    if (user && !hasSignedOut()) await updateCachedUserData({...user, attributes: {...user.attributes, ...details}})
    return true
  } catch (failure) {
    warn('updateUserAttributes', {error: errorText(failure)})
    return false
  }
}

export const submittedEmailFromDeletingAccountAlert = (supportUrl?: string) =>
  alerts.show(
    'Your account has been deleted',
    'Please wait 5 to 10 business days before creating a new account with this email. Alternatively, contact our support team to restore your previous account.',
    [
      {text: 'Contact Support', onPress: () => openUrl(supportUrl)},
      {text: 'Cancel', style: 'cancel'},
    ],
  )
