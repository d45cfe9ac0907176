import {useEffect, useState} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {type Measurement, onMeasurements} from './textMeasure'

/** Mounted once at the root: renders the texts to measure in an invisible view. */
export function TextRuler() {
  const [texts, setTexts] = useState<Measurement[]>([])
  useEffect(() => onMeasurements(setTexts), [])

  return (
    <View style={styles.hidden} pointerEvents="none" accessibilityElementsHidden importantForAccessibility="no-hide-descendants">
      {texts.map(({id, text, width, fontSize, fontFamily, done}) => (
        <View key={id} style={{width}}>
          <Text
            allowFontScaling={false}
            style={{fontSize, fontFamily}}
            onTextLayout={({nativeEvent: {lines}}) => done({lineCount: lines.length, width: Math.max(0, ...lines.map(line => line.width))})}
          >
            {text}
          </Text>
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({hidden: {position: 'absolute', top: 0, left: 0, height: 0, opacity: 0, overflow: 'hidden'}})
