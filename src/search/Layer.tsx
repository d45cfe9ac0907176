import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {useInert} from '#/design/accessibility/useInert'
import {ImportantForAccessibility, importance} from '#/design/accessibility/vocabulary'
import {FadeInView} from './FadeInView'

type LayerProps = {children: ReactNode; isShown: boolean; onHidden?: () => void}

/** One of two overlapping views. The hidden one ignores touches and focus at once, while it still fades out. */
export function Layer({children, isShown, onHidden}: LayerProps) {
  const covered = useInert(!isShown)
  return (
    <View
      ref={covered}
      style={[StyleSheet.absoluteFill, {zIndex: isShown ? 1 : 0}]}
      pointerEvents={isShown ? 'auto' : 'none'}
      accessibilityElementsHidden={!isShown}
      {...importance(isShown ? ImportantForAccessibility.AUTO : ImportantForAccessibility.NO_HIDE_DESCENDANTS)}
    >
      <FadeInView visible={isShown} fadeDuration={300} onHiddenCallback={onHidden} style={styles.content}>
        {children}
      </FadeInView>
    </View>
  )
}

const styles = StyleSheet.create({content: {flex: 1}})
