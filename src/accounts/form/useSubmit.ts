import {useState} from 'react'
import {Keyboard} from 'react-native'

type Form = {
  /** Marks every wrong field, and returns whether there is none. */
  check: () => boolean
  /** Returns whether the form has done its work. It then stays busy until the next screen takes over. */
  send: () => boolean | Promise<boolean>
}

/** What a press on a form's button does, and the last key of its keyboard. `refusals` goes to the form's screen. */
export function useSubmit({check, send}: Form) {
  const [isBusy, setIsBusy] = useState(false)
  const [refusals, setRefusals] = useState(0)
  const submit = async () => {
    if (isBusy) return
    // On a small phone it covers the reasons for a refusal.
    Keyboard.dismiss()
    if (!check()) return setRefusals(refusals + 1)
    setIsBusy(true)
    if (!(await send())) setIsBusy(false)
  }
  return {isBusy, refusals, submit, stopWaiting: () => setIsBusy(false)}
}
