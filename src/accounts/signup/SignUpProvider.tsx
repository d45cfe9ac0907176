import {type ReactNode, useMemo, useState} from 'react'
import {SignUpContext} from './contexts'

type SignUpProviderProps = {
  children: ReactNode
  defaultBirthDate?: Date
  defaultEmail?: string
  defaultGender?: string
  defaultName?: string
  defaultPassword?: string
  defaultPhone?: string
}

/** Holds the form as long as the signed-out tree stands; nothing of it is stored. */
export function SignUpProvider({
  children,
  defaultBirthDate,
  defaultEmail = '',
  defaultGender = '',
  defaultName = '',
  defaultPassword = '',
  defaultPhone = '',
}: SignUpProviderProps) {
  const [birthDate, setBirthDate] = useState(defaultBirthDate ?? null)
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
