import {useIsFocused} from '@react-navigation/native'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useInert} from '#/design/accessibility/useInert'

/** A browser's keyboard would walk through hidden screens too. When the listener comes back to one, it is where it was. */
export function ScreenFrame({children}: {children: ReactNode}) {
  const hidden = useInert(!useIsFocused())
  return (
    <View ref={hidden} style={styles.fill}>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({fill: {flex: 1}})
