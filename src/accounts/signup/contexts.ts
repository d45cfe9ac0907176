import {createContext} from 'react'

/** Form state that the signed-out screens share. */
type SignUpForm = {
  birthDate: Date | null
  email: string
  gender: string
  name: string
  password: string
  phone: string
}

type SignUpContextValue = SignUpForm & {
  setBirthDate: (birthDate: Date | null) => void
  setEmail: (email: string) => void
  setGender: (gender: string) => void
  setName: (name: string) => void
  setPassword: (password: string) => void
  setPhone: (phone: string) => void
}

export const SignUpContext = createContext({} as SignUpContextValue)
/** For JSX that reads the form without a component of its own. */
export const SignUpConsumer = SignUpContext.Consumer
