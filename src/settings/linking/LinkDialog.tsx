import {useEffect, useEffectEvent, useRef} from 'react'
import {type DialogButton, DialogModal} from '#/design/DialogModal'

type LinkDialogProps = {
  header: string
  body: string
  confirm: string
  onConfirm: () => void
  /** Called whenever the dialog unmounts without a confirmation. */
  onCancel: () => void
  close: () => void
}

export function LinkDialog({header, body, confirm, onConfirm, onCancel, close}: LinkDialogProps) {
  const isConfirmed = useRef(false)
  const handleUnmount = useEffectEvent(() => (isConfirmed.current ? onConfirm() : onCancel()))
  useEffect(() => () => handleUnmount(), [])
  const buttons: DialogButton[] = [
    {
      text: confirm,
      onPress() {
        isConfirmed.current = true
        close()
      },
    },
    {text: 'Go Back', onPress: close},
  ]
  return <DialogModal header={header} body={body} buttons={buttons} onClose={close} />
}
