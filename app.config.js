const {AndroidConfig, withAndroidManifest, withAppDelegate, withGradleProperties, withMainActivity} = require('expo/config-plugins')

// The generated native projects start a component "main"; ours is registered as "brimola".
const renameComponent = config => {
  const rename = file => {
    if (!file.modResults.contents.includes('"main"')) throw new Error('The generated native project no longer names its component "main".')
    file.modResults.contents = file.modResults.contents.replace('"main"', '"brimola"')
    return file
  }
  return withAppDelegate(withMainActivity(config, rename), rename)
}

// Android gives stored records 6 MB unless told otherwise, and writes fail beyond that.
const enlargeRecordStore = config =>
  withGradleProperties(config, file => {
    file.modResults = file.modResults.filter(entry => entry.key !== 'AsyncStorage_db_size_in_MB')
    file.modResults.push({type: 'property', key: 'AsyncStorage_db_size_in_MB', value: '64'})
    return file
  })

// The script turns the phone where that is wanted. Until then the application stands upright, also in a holder that lies: layouts are made for the first size.
const startUpright = config =>
  withAndroidManifest(config, file => {
    AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults).$['android:screenOrientation'] = 'portrait'
    return file
  })

module.exports = ({config}) => startUpright(enlargeRecordStore(renameComponent(config)))
