import {StyleSheet, type TextStyle} from 'react-native'
import {colors} from './colors'
import {textStyles} from './textStyles'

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
  unfilledButton: {width: '100%', backgroundColor: colors.Transparent, borderWidth: 1, borderColor: colors.White},
  whiteButton: {width: '100%', backgroundColor: colors.White, color: colors.Black},
  divider: {borderBottomWidth: 1, borderBottomColor: colors.Divider, marginBottom: 28},
})
