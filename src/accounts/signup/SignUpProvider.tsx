import {type ReactNode, useMemo, useState} from 'react'
import {SignUpContext} from './contexts'

/** Holds the form state while the signed-out screens are mounted. Nothing is stored. */
export function SignUpProvider({children}: {children: ReactNode}) {
  const [birthDate, setBirthDate] = useState<Date | null>(null)
  const [email, setEmail] = useState('')
  const [gender, setGender] = useState('')
  const [name, setName] = useState('')
  const [password, setPassword] = useState('')
  const [phone, setPhone] = useState('')

  const form = useMemo(
    () => ({birthDate, email, gender, name, password, phone, setBirthDate, setEmail, setGender, setName, setPassword, setPhone}),
    [birthDate, email, gender, name, password, phone],
  )
  return <SignUpContext value={form}>{children}</SignUpContext>
}
