import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {phone} from '#/platform/phone/phone'
import {Header} from './Header'
import {KeyboardAvoid} from './KeyboardAvoid'
import {screenEdges} from './screenEdges'

type FormScreenProps = {
  onBack?: () => void
  /** From `useSubmit`. */
  refusals?: number
  children: ReactNode
}

/** Layout of a screen with a form, with a back button at the top left. */
export const FormScreen = ({onBack, refusals, children}: FormScreenProps) => (
  <SafeAreaView edges={screenEdges} style={styles.screen}>
    <KeyboardAvoid refusals={refusals}>
      <View style={styles.column}>
        {onBack && <Header onPress={onBack} containerStyle={styles.back} />}
        <View style={[styles.content, !onBack && styles.withoutBack]}>{children}</View>
      </View>
    </KeyboardAvoid>
  </SafeAreaView>
)

const isIos = phone.os === 'ios'
const styles = StyleSheet.create({
  screen: {flex: 1},
  column: {flexGrow: 1, width: '100%', maxWidth: 480, alignSelf: 'center'},
  back: isIos ? {position: 'absolute', top: 0, left: 20, zIndex: 1} : {marginLeft: 20},
  content: {marginTop: isIos ? 70 : 20, marginHorizontal: 20, marginBottom: 20},
  // Keeps headings at the same height with and without a back button.
  withoutBack: {marginTop: isIos ? 70 : 92},
})
