import type {ComponentType} from 'react'
import type {SvgProps} from '#/platform/svg/svg'
import {AmazonLogo} from './AmazonLogo'
import {AppleLogo} from './AppleLogo'
import {BrimolaLogoWithGradient} from './BrimolaLogoWithGradient'
import {GoogleLogoNoBackground} from './GoogleLogoNoBackground'

const LOGOS: Partial<Record<string, ComponentType<SvgProps>>> = {Amazon: AmazonLogo, Google: GoogleLogoNoBackground, Apple: AppleLogo}

/** Of the account that a listener signs in with; our own for any other. */
export function ProviderLogo({provider = '', size = 16}: {provider?: string; size?: number}) {
  const Logo = LOGOS[provider]
  return Logo ? <Logo width={size} height={size} /> : <BrimolaLogoWithGradient testID="Brimola Logo" />
}
