// The baseline of the benchmarks: a page on the same stack with nothing but a list.
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {AppRegistry, FlatList, Text, View} from 'react-native'

const Stack = createNativeStackNavigator()
const rows = Array.from({length: 20}, (_, index) => `Row ${index + 1}`)

const List = () => (
  <FlatList
    data={rows}
    renderItem={({item}) => (
      <View style={{padding: 16}}>
        <Text>{item}</Text>
      </View>
    )}
  />
)

const Bare = () => (
  <NavigationContainer>
    <Stack.Navigator>
      <Stack.Screen name="List" component={List} />
    </Stack.Navigator>
  </NavigationContainer>
)

AppRegistry.registerComponent('bare', () => Bare)
AppRegistry.runApplication('bare', {rootTag: document.getElementById('root') as never, initialProps: {}})
