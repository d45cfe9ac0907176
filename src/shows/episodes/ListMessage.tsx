/*
 * Shows a centred title with an optional text below it; an empty text is left out together with
 * its margins, so a message can consist of the title alone.
 */
import {StyleSheet, View} from 'react-native'
import {Text} from '#/design/Text'

/** Explains why there are no episodes. */
export const ListMessage = ({title, text}: {title: string; text: string}) => (
  <View style={styles.message}>
    <Text textStyle="heading16" style={styles.messageTitle}>
      {title}
    </Text>
    {text !== '' && (
      <Text textStyle="body14" style={styles.messageText}>
        {text}
      </Text>
    )}
  </View>
)

const styles = StyleSheet.create({
  message: {paddingVertical: 20, paddingHorizontal: 10},
  messageTitle: {marginTop: 25, textAlign: 'center'},
  messageText: {marginVertical: 10, textAlign: 'center'},
})
