import {useState} from 'react'
import {Keyboard} from 'react-native'

type Form = {
  /** Validates the form and marks every invalid field. Returns true if all are valid. */
  check: () => boolean
  /** Returns true on success. The form then stays busy until the next screen appears. */
  send: () => boolean | Promise<boolean>
}

/** Submit handler for a form's button and its keyboard's return key. Pass `refusals` to `FormScreen`. */
export function useSubmit({check, send}: Form) {
  const [isBusy, setIsBusy] = useState(false)
  const [refusals, setRefusals] = useState(0)
  const submit = async () => {
    if (isBusy) return
    // On a small phone the keyboard would cover the error messages.
    Keyboard.dismiss()
    if (!check()) return setRefusals(refusals + 1)
    setIsBusy(true)
    if (!(await send())) setIsBusy(false)
  }
  return {isBusy, refusals, submit, stopWaiting: () => setIsBusy(false)}
}
