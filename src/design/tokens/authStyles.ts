import {StyleSheet, type TextStyle, type ViewStyle} from 'react-native'
import {colors} from './colors'
import {textStyles} from './textStyles'

const container: ViewStyle = {flex: 1, alignItems: 'center', justifyContent: 'flex-start', margin: 20}

const inputErrorMessage: TextStyle = {
  ...textStyles.buttonSmall,
  lineHeight: 12,
  textTransform: 'uppercase',
  textAlign: 'left',
  position: 'absolute',
  top: 68,
  left: 2,
  color: colors.Error,
}

export const authStyles = StyleSheet.create({
  container,
  flex1: {flex: 1},
  keyboardAvoidingInnerContainer: {...container, justifyContent: 'flex-end'},
  innerContainer: {width: '100%'},
  input: {
    ...textStyles.heading28Input,
    borderBottomWidth: 1,
    borderBottomColor: colors.OffWhite,
    paddingTop: 0,
    paddingBottom: 5,
    paddingLeft: 0,
    zIndex: 1,
  },
  inputError: {borderBottomColor: colors.Error, color: colors.Error},
  inputErrorMessage,
  inputFooterMessage: {...inputErrorMessage, color: colors.CloudyBlue},
  inputContainer: {marginTop: 56},
  headerText: {...textStyles.heading28, marginBottom: 18},
  filledButton: {width: '100%', marginVertical: 24},
  unfilledButton: {width: '100%', backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  invisibleButton: {width: '100%', backgroundColor: colors.Transparent},
  whiteButton: {width: '100%', backgroundColor: colors.White, color: colors.Black},
  divider: {borderBottomWidth: 1, borderBottomColor: colors.Divider, marginBottom: 28},
  backIcon: {marginTop: 0, marginBottom: 50},
})

export const getInputStyle = (hasError: boolean) => (hasError ? [authStyles.input, authStyles.inputError] : authStyles.input)
