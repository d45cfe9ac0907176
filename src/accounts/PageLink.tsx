import {StyleSheet} from 'react-native'
import {page} from '#/core/config/links'
import {openUrl} from '#/core/openUrl'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'

/** An inline link to a page of our web site. */
export const PageLink = ({title, path, textStyle = 'bodyMuted14'}: {title: string; path: string; textStyle?: TextStyleName}) => (
  <Text textStyle={textStyle} style={styles.link} onPress={() => openUrl(page(path))}>
    {title}
  </Text>
)

const styles = StyleSheet.create({link: {color: colors.LightBlue, textDecorationLine: 'underline'}})
