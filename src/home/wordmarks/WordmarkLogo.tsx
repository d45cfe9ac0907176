import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {BrimolaLogo} from '#/design/logos/BrimolaLogo'
import {BrimolaPlusLogo} from '#/design/logos/BrimolaPlusLogo'
import {Picture} from '#/design/primitives/Picture'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {getWordmarkHeight, getWordmarkImage, getWordmarkWidth, type Wordmark} from './wordmarks'

type WordmarkLogoProps = {wordmark: Wordmark; hasBrimolaPlus: boolean; isSelected: boolean}

/** The logo of a home page. Falls back to its name if the image fails to load. */
export function WordmarkLogo({wordmark, hasBrimolaPlus, isSelected}: WordmarkLogoProps) {
  const [failedUri, setFailedUri] = useState<string>()
  const color = isSelected ? colors.White : colors.AnotherGrey
  const uri = getWordmarkImage(wordmark, hasBrimolaPlus)?.uri
  const box = {width: getWordmarkWidth(wordmark, hasBrimolaPlus), height: getWordmarkHeight(wordmark, hasBrimolaPlus) + 2}
  if (!uri) {
    const Logo = hasBrimolaPlus ? BrimolaPlusLogo : BrimolaLogo
    return <Logo color={color} {...box} />
  }
  return (
    <View style={[styles.box, box]}>
      {failedUri === uri && (
        <Text textStyle="heading14" numberOfLines={1} adjustsFontSizeToFit style={{color}}>
          {wordmark.name}
        </Text>
      )}
      <Picture
        source={{uri}}
        contentFit="contain"
        tintColor={color}
        cachePolicy="memory-disk"
        style={StyleSheet.absoluteFill}
        onLoad={() => setFailedUri(undefined)}
        onError={() => setFailedUri(uri)}
        testID={`wordmark-logo-${wordmark.value}`}
      />
    </View>
  )
}

const styles = StyleSheet.create({box: {justifyContent: 'center'}})
