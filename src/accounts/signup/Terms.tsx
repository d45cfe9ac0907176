import {StyleSheet} from 'react-native'
import {page} from '#/core/config/links'
import {openUrl} from '#/core/openUrl'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

/** What the listener agrees to by creating an account. */
export const Terms = () => (
  <Text textStyle="bodyMuted14" style={styles.terms}>
    {'We will use this information to create a more personalized experience. By selecting "Create Account", you agree to the '}
    <Link title="Terms Of Service" path="app-terms" />
    {', '}
    <Link title="Privacy Policy" path="app-privacy-policy" />
    {', and agree to receive content and promotional communications from Brimola.'}
  </Text>
)

const Link = ({title, path}: {title: string; path: string}) => (
  <Text textStyle="bodyMuted14" style={styles.link} onPress={() => openUrl(page(path))}>
    {title}
  </Text>
)

const styles = StyleSheet.create({terms: {marginTop: 40}, link: {color: colors.LightBlue, textDecorationLine: 'underline'}})
