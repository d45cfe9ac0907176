const {
  AndroidConfig,
  withAndroidManifest,
  withAppDelegate,
  withEntitlementsPlist,
  withGradleProperties,
  withMainActivity,
  withMainApplication,
} = require('expo/config-plugins')

// The generated native projects start a component "main"; ours is registered as "brimola".
const replaceOnce = (file, place, text) => {
  if (!file.modResults.contents.includes(place)) throw new Error(`The generated native project has changed: there is no "${place}" in it.`)
  file.modResults.contents = file.modResults.contents.replace(place, text)
  return file
}
const renameComponent = config =>
  withAppDelegate(
    withMainActivity(config, file => replaceOnce(file, '"main"', '"brimola"')),
    // Here scenes ask for the name. The first "main" of this file is that of the script.
    file => {
      const place = 'ExpoReactNativeFactoryProvider {\n'
      return replaceOnce(file, place, `${place}  var reactNativeFactoryModuleName: String { "brimola" }\n\n`)
    },
  )

// Android gives stored records 6 MB unless told otherwise, and writes fail beyond that.
const enlargeRecordStore = config =>
  withGradleProperties(config, file => {
    file.modResults = file.modResults.filter(entry => entry.key !== 'AsyncStorage_db_size_in_MB')
    file.modResults.push({type: 'property', key: 'AsyncStorage_db_size_in_MB', value: '64'})
    return file
  })

// Android tells when headphones are pulled out, and the player kit plays on through the loudspeaker. The key for a pause reaches whoever plays.
const pauseWithoutHeadphones = config =>
  withMainApplication(config, file => {
    const place = 'ApplicationLifecycleDispatcher.onApplicationCreate(this)\n'
    return replaceOnce(
      file,
      place,
      `${place}    registerReceiver(object : android.content.BroadcastReceiver() {
      override fun onReceive(context: android.content.Context, intent: android.content.Intent) {
        val audio = context.getSystemService(android.media.AudioManager::class.java)
        for (action in listOf(android.view.KeyEvent.ACTION_DOWN, android.view.KeyEvent.ACTION_UP))
          audio?.dispatchMediaKeyEvent(android.view.KeyEvent(action, android.view.KeyEvent.KEYCODE_MEDIA_PAUSE))
      }
    }, android.content.IntentFilter(android.media.AudioManager.ACTION_AUDIO_BECOMING_NOISY))
`,
    )
  })

// The script turns the phone where that is wanted. Until then the application stands upright, also in a holder that lies: layouts are made for the first size.
const startUpright = config =>
  withAndroidManifest(config, file => {
    AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults).$['android:screenOrientation'] = 'portrait'
    return file
  })

// Google returns to the application on iOS by an address made of its client id. An export reads this file before the build settings are there.
const returnFromGoogle = config => {
  const id = (process.env.EXPO_PUBLIC_GOOGLE_SIGNIN_IOS_CLIENT_ID ?? '').replace('.apps.googleusercontent.com', '')
  return {...config, plugins: [...config.plugins, ['@react-native-google-signin/google-signin', {iosUrlScheme: `com.googleusercontent.apps.${id}`}]]}
}

// Short links open the application. Both systems first ask their host for a file that names it.
const openShortLinks = config => {
  const [, host, path = ''] = /^https:\/\/([^/:]+)(\/.*[^/])?/.exec(process.env.EXPO_PUBLIC_SERVICES_URL ?? '') ?? []
  if (!host) return config
  const intentFilter = {
    action: 'VIEW',
    autoVerify: true,
    category: ['BROWSABLE', 'DEFAULT'],
    data: [{scheme: 'https', host, pathPrefix: `${path}/l/`}],
  }
  return {
    ...config,
    ios: {...config.ios, associatedDomains: [`applinks:${host}`]},
    android: {...config.android, intentFilters: [intentFilter]},
  }
}

// No kit of ours receives messages from afar. The right to would only ask for a certificate that nobody has.
const receiveNoPushes = config =>
  withEntitlementsPlist(config, file => {
    delete file.modResults['aps-environment']
    return file
  })

module.exports = ({config}) =>
  receiveNoPushes(startUpright(pauseWithoutHeadphones(enlargeRecordStore(renameComponent(openShortLinks(returnFromGoogle(config)))))))
