/*
 * Groups settings rows under a heading that screen readers announce as a header. The container is
 * explicitly not accessible, so the heading and the rows inside stay separate elements instead of
 * merging into one.
 */
import type {ReactNode} from 'react'
import {StyleSheet, View, type ViewProps} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Text} from '#/design/Text'

/** A heading with its rows. */
export const Section = ({heading, children, testID}: {heading: string; children: ReactNode} & Pick<ViewProps, 'testID'>) => (
  <View accessible={false} style={styles.section} testID={testID}>
    <Text textStyle="heading20" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER} accessibilityLabel={heading}>
      {heading}
    </Text>
    {children}
  </View>
)

const styles = StyleSheet.create({
  section: {marginTop: 24},
  heading: {marginBottom: 4},
})
