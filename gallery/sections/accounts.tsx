import {SignUpConsumer} from '#/accounts/signup/contexts'
import {DatePicker} from '#/accounts/signup/pickers/DatePicker'
import {SelectPicker} from '#/accounts/signup/pickers/SelectPicker'
import {SignUpProvider} from '#/accounts/signup/SignUpProvider'
import {onboarding} from '#/core/config/texts'
import {EmailInput} from '#/design/form/EmailInput'
import {TextInput} from '#/design/form/TextInput'
import {ThirdPartyToggle} from '#/settings/linking/ThirdPartyToggle'
import {type Section, Specimen} from '../Specimen'

const SignUpForm = () => (
  <SignUpConsumer>
    {({name, setName, email, setEmail, birthDate, setBirthDate, gender, setGender}) => (
      <>
        <TextInput label="Name" value={name} onChange={setName} />
        <EmailInput value={email} onChange={setEmail} />
        <DatePicker render inputLabel="Date of Birth" selectedValue={birthDate} onChange={setBirthDate} />
        <SelectPicker render inputLabel="Gender" items={onboarding.gender_options} selectedValue={gender} onChange={setGender} />
      </>
    )}
  </SignUpConsumer>
)

const google = {id: 'google', provider: 'Google'} as const

export const sections: Section[] = [
  {
    title: 'Sign-up',
    render: () => (
      <Specimen label="filled in">
        <SignUpProvider defaultName="Ada" defaultEmail="ada@example.com" defaultBirthDate={new Date(1990, 4, 3)} defaultGender="nonBinary">
          <SignUpForm />
        </SignUpProvider>
      </Specimen>
    ),
  },
  {
    title: 'Linked accounts',
    render: () => (
      <Specimen label="linked, not linked, unavailable">
        <ThirdPartyToggle provider="Google" testID="google" currentEnabledProvider={google} loading={false} />
        <ThirdPartyToggle provider="Apple" testID="apple" loading={false} />
        <ThirdPartyToggle provider="Amazon" testID="amazon" isSettingDisabled loading={false} />
      </Specimen>
    ),
  },
]
