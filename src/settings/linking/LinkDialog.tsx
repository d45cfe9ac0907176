import {useEffect, useEffectEvent, useRef} from 'react'
import {type DialogButton, DialogModal} from '#/design/DialogModal'

type LinkDialogProps = {
  header: string
  body: string
  confirm: string
  onConfirm: () => void
  /** Whatever else takes the dialog away counts as a refusal. */
  onCancel: () => void
  close: () => void
}

export function LinkDialog({header, body, confirm, onConfirm, onCancel, close}: LinkDialogProps) {
  const isConfirmed = useRef(false)
  const leave = useEffectEvent(() => (isConfirmed.current ? onConfirm() : onCancel()))
  useEffect(() => () => leave(), [])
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
