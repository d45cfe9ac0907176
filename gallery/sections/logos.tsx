import {StyleSheet, View} from 'react-native'
import {AmazonLogo} from '#/design/logos/AmazonLogo'
import {AppleLogo} from '#/design/logos/AppleLogo'
import {BrimolaLogo} from '#/design/logos/BrimolaLogo'
import {BrimolaLogoWithGradient} from '#/design/logos/BrimolaLogoWithGradient'
import {BrimolaPlusLogo} from '#/design/logos/BrimolaPlusLogo'
import {GoogleLogoNoBackground} from '#/design/logos/GoogleLogoNoBackground'
import {LandingGradient} from '#/design/logos/LandingGradient'
import {colors} from '#/design/tokens/colors'

export const sections = [
  {
    title: 'Logos',
    render: () => (
      <View style={styles.column}>
        <BrimolaLogo />
        <BrimolaPlusLogo />
        <BrimolaLogo color={colors.LogoSignIn} width={250} height={37} />
        <BrimolaLogoWithGradient />
      </View>
    ),
  },
  {
    title: 'Logos of the sign-in providers',
    render: () => (
      <View style={styles.light}>
        <AmazonLogo />
        <AppleLogo />
        <GoogleLogoNoBackground />
        <AmazonLogo width={45} height={45} />
        <AppleLogo width={45} height={45} />
        <GoogleLogoNoBackground width={45} height={45} />
      </View>
    ),
  },
  {
    title: 'A picture that fades into the background',
    render: () => (
      <View style={styles.picture}>
        <LandingGradient />
      </View>
    ),
  },
]

const styles = StyleSheet.create({
  column: {gap: 20},
  light: {flexDirection: 'row', alignItems: 'center', gap: 16, padding: 16, borderRadius: 4, backgroundColor: colors.White},
  picture: {height: 120, backgroundColor: colors.TabSelected},
})
