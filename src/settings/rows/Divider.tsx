/*
 * Draws a one-point line across its container with 20 points of space above and below.
 */
import {StyleSheet, View} from 'react-native'
import {colors} from '#/design/tokens/colors'

export const Divider = () => <View style={styles.divider} />

const styles = StyleSheet.create({divider: {height: 1, marginVertical: 20, backgroundColor: colors.Divider}})
