import {signOut} from '#/accounts/session/actions'
import {useAppDispatch} from '#/data/store/hooks'
import {logoutAlert} from '#/design/alerts'
import {ButtonFilled} from '#/design/ButtonFilled'
import {SCREEN_SETTINGS_MAIN} from '#/navigation/screens'
import {LaterScreen} from './LaterScreen'

/** Until the settings have their screen, this is where a listener logs out. */
export function SettingsLater() {
  const dispatch = useAppDispatch()
  return (
    <LaterScreen what="The settings" screen={SCREEN_SETTINGS_MAIN}>
      <ButtonFilled title="Log Out" accessible accessibilityLabel="Log Out" testID="Log Out" onPress={() => logoutAlert(() => void signOut(dispatch))} />
    </LaterScreen>
  )
}
