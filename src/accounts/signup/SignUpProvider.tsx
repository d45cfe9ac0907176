import {type ReactNode, useMemo, useState} from 'react'
import {SignUpContext} from './contexts'

type SignUpProviderProps = {
  children: ReactNode
  defaultBirthDate?: Date | null
  defaultEmail?: string
  defaultGender?: string
  defaultName?: string
  defaultPassword?: string
  defaultPhone?: string
}

/** Holds the form state while the signed-out screens are mounted. Nothing is stored. */
export function SignUpProvider({
  children,
  defaultBirthDate = null,
  defaultEmail = '',
  defaultGender = '',
  defaultName = '',
  defaultPassword = '',
  defaultPhone = '',
}: SignUpProviderProps) {
  const [birthDate, setBirthDate] = useState(defaultBirthDate)
  const [email, setEmail] = useState(defaultEmail)
  const [gender, setGender] = useState(defaultGender)
  const [name, setName] = useState(defaultName)
  const [password, setPassword] = useState(defaultPassword)
  const [phone, setPhone] = useState(defaultPhone)

  const form = useMemo(
    () => ({birthDate, email, gender, name, password, phone, setBirthDate, setEmail, setGender, setName, setPassword, setPhone}),
    [birthDate, email, gender, name, password, phone],
  )
  return <SignUpContext value={form}>{children}</SignUpContext>
}
