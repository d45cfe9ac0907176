import type {ComponentType} from 'react'
import type {SvgProps} from '#/platform/svg/svg'
import {AmazonLogo} from './AmazonLogo'
import {AppleLogo} from './AppleLogo'
import {BrimolaLogoWithGradient} from './BrimolaLogoWithGradient'
import {GoogleLogoNoBackground} from './GoogleLogoNoBackground'

const LOGOS: Partial<Record<string, ComponentType<SvgProps>>> = {Amazon: AmazonLogo, Google: GoogleLogoNoBackground, Apple: AppleLogo}

/** The logo of a sign-in provider. Falls back to our own. */
export function ProviderLogo({provider = '', size = 16}: {provider?: string; size?: number}) {
  const Logo = LOGOS[provider]
  return Logo ? <Logo width={size} height={size} /> : <BrimolaLogoWithGradient testID="Brimola Logo" />
}
