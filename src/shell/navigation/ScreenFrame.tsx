import {useIsFocused} from '@react-navigation/native'
import type {ReactElement} from 'react'
import {StyleSheet, View} from 'react-native'
import {useInert} from '#/design/accessibility/useInert'

/** A browser's keyboard would walk through hidden screens too. When the listener comes back to one, it is where it was. */
function ScreenFrame({children}: {children: ReactElement}) {
  const hidden = useInert(!useIsFocused())
  return (
    <View ref={hidden} style={styles.fill}>
      {children}
    </View>
  )
}

/** For navigators, which call it while they draw. */
export const screenLayout = ({children}: {children: ReactElement}) => <ScreenFrame>{children}</ScreenFrame>

const styles = StyleSheet.create({fill: {flex: 1}})
