import {type ComponentProps, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {removeModal, setModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'
import {alexaSigninAlert, clearCacheAlert, logoutAlert, playbackErrorAlert} from '#/design/alerts'
import {ButtonFilled} from '#/design/ButtonFilled'
import {DialogModal} from '#/design/DialogModal'
import {type Toast, ToastContext} from '#/design/toasts/contexts'
import {ToastNotification} from '#/design/toasts/ToastNotification'
import {type Section, Stage} from '../Specimen'

const noop = () => {}

const Press = ({title, ...button}: ComponentProps<typeof ButtonFilled>) => (
  <ButtonFilled title={title} buttonTextStyle="buttonLarge" accessibilityLabel={title} {...button} />
)

const downloaded: Toast = {type: 'success', text: 'The Keeper’s Log has been downloaded', key: 'downloaded'}
const deleted: Toast = {type: 'success', text: 'Download deleted', key: 'deleted', button: {label: 'Undo', onPress: noop}}
const failed: Toast = {type: 'error', text: 'Not enough free system memory to download episode.', key: 'failed'}

function ShowToasts() {
  const {showToastNotification} = useContext(ToastContext)
  return (
    <>
      <Press
        title="Two toasts"
        onPress={() => {
          showToastNotification(downloaded)
          showToastNotification(failed)
        }}
      />
      <Press title="One that stays" onPress={() => showToastNotification({...deleted, closeAutomatically: false})} />
    </>
  )
}

const FIRST = 'gallery-first'
const SECOND = 'gallery-second'

function OpenModals() {
  const dispatch = useAppDispatch()
  const openSecond = () =>
    dispatch(
      setModal(SECOND, {
        renderChild: () => (
          <DialogModal
            header="Sleep Timer"
            body="This dialog has taken the place of the one before it."
            testIdSuffix="second"
            onClose={() => dispatch(removeModal(SECOND))}
            buttons={[{text: 'Done', onPress: () => dispatch(removeModal(SECOND))}]}
          />
        ),
      }),
    )
  const openFirst = () =>
    dispatch(
      setModal(FIRST, {
        renderChild: () => (
          <DialogModal
            header="Episode Options"
            body="The next dialog takes this one’s place."
            testIdSuffix="first"
            onClose={() => dispatch(removeModal(FIRST))}
            buttons={[
              {text: 'Sleep Timer', onPress: openSecond},
              {text: 'Close', onPress: () => dispatch(removeModal(FIRST))},
            ]}
          />
        ),
      }),
    )
  return <Press title="A dialog that opens another" onPress={openFirst} />
}

export const sections: Section[] = [
  {
    title: 'Try them',
    render: () => (
      <View style={styles.column}>
        <ShowToasts />
        <OpenModals />
        <Press title="System alert with a choice" onPress={() => clearCacheAlert(noop)} />
        <Press title="Log out?" onPress={() => logoutAlert(noop)} />
        <Press title="Playback error" onPress={() => playbackErrorAlert()} />
        <Press title="Please log in" onPress={alexaSigninAlert} />
      </View>
    ),
  },
  {
    title: 'Toasts',
    render: () => (
      <Stage label="success, with an action, error" height={220}>
        {[downloaded, deleted, failed].map((toast, index) => (
          <ToastNotification key={toast.key} toast={{...toast, closeAutomatically: false}} index={index} close={noop} />
        ))}
      </Stage>
    ),
  },
  {
    title: 'Dialogs',
    render: () => (
      <>
        <Stage label="HTML body and two buttons" height={420}>
          <DialogModal
            header="Download Audio Only?"
            body="Save memory by choosing to download audio only in <b>Settings</b>"
            useHtml
            testIdSuffix="html"
            onClose={noop}
            buttons={[{text: 'Go To Settings'}, {text: 'Download Video'}]}
          />
        </Stage>
        <Stage label="at work: nothing can be pressed" height={330}>
          <DialogModal
            header="Unlink your account?"
            body="You can link it again later."
            showSpinner
            disableButtons
            testIdSuffix="busy"
            onClose={noop}
            buttons={[{text: 'Unlink'}]}
          />
        </Stage>
        <Stage label="at the lower end of the screen" height={330}>
          <DialogModal
            header="Good Night"
            body="Playback pauses at the end of this episode."
            testIdSuffix="low"
            styleOverride={styles.low}
            buttons={[{text: 'Done'}]}
          />
        </Stage>
        <Stage label="the last button is hidden, no close icon" height={300}>
          <DialogModal
            header="Tip"
            body="Episodes in Dolby Atmos can be larger than the stereo version."
            testIdSuffix="hidden"
            buttons={[{text: 'Got It'}, {text: 'Never shown', disabled: true}]}
          />
        </Stage>
      </>
    ),
  },
]

const styles = StyleSheet.create({column: {gap: 12}, low: {justifyContent: 'flex-end', paddingBottom: 16}})
