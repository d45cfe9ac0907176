import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'

/** The files in `sections/` export a list of these. */
export type Section = {title: string; render: () => ReactNode}

/** Lets a long name in camel case break between its words. */
export const breakable = (name: string) => name.replace(/(?!^)(?=[A-Z])/g, '\u200b')

type SpecimenProps = {label: string; children: ReactNode; style?: StyleProp<ViewStyle>}

/** A component in one state, with a label. */
export const Specimen = ({label, children, style}: SpecimenProps) => (
  <View style={styles.specimen}>
    <Text textStyle="condensed14" style={styles.label} maxFontSizeMultiplier={1} ignoreBoldTextFromAccessibility>
      {label}
    </Text>
    <View style={style}>{children}</View>
  </View>
)

/** A part of a phone's screen, for components with an absolute position. Grows with large text. */
export const Stage = ({label, height, children}: {label: string; height: number; children: ReactNode}) => (
  <Specimen label={label} style={[styles.stage, {minHeight: height}]}>
    {children}
  </Specimen>
)

const styles = StyleSheet.create({
  specimen: {marginBottom: 20},
  label: {marginBottom: 6, color: colors.CloudyBlue},
  stage: {overflow: 'hidden', borderRadius: 8, backgroundColor: colors.PrimaryBackground, borderWidth: 1, borderColor: colors.Divider},
})
