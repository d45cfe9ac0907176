import {StyleSheet} from 'react-native'
import {Text} from '#/design/Text'
import {PageLink} from '../PageLink'

export const Terms = () => (
  <Text textStyle="bodyMuted14" style={styles.terms}>
    {'We will use this information to create a more personalized experience. By selecting "Create Account", you agree to the '}
    <PageLink title="Terms Of Service" path="app-terms" />
    {', '}
    <PageLink title="Privacy Policy" path="app-privacy-policy" />
    {', and agree to receive content and promotional communications from Brimola.'}
  </Text>
)

const styles = StyleSheet.create({terms: {marginTop: 40}})
