const {AndroidConfig, withAndroidManifest, withAppDelegate, withGradleProperties, withMainActivity, withMainApplication} = require('expo/config-plugins')

// The generated native projects run a component named "main"; ours is registered as "brimola".
const replaceOnce = (file, anchor, text) => {
  if (!file.modResults.contents.includes(anchor)) throw new Error(`The generated native project has changed: there is no "${anchor}" in it.`)
  file.modResults.contents = file.modResults.contents.replace(anchor, text)
  return file
}
const renameComponent = config =>
  withAppDelegate(
    withMainActivity(config, file => replaceOnce(file, '"main"', '"brimola"')),
    // iOS reads the name from this property. It is added, because the first "main" in this file is the name of the script.
    file => {
      const anchor = 'ExpoReactNativeFactoryProvider {\n'
      return replaceOnce(file, anchor, `${anchor}  var reactNativeFactoryModuleName: String { "brimola" }\n\n`)
    },
  )

// Android starts the application with its old link again when it has ended it, or when the user opens it from the list of recent ones.
const forgetOldLink = config =>
  withMainActivity(config, file => {
    const anchor = 'super.onCreate(null)\n'
    const isFromHistory = '(intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0'
    return replaceOnce(file, anchor, `if (savedInstanceState != null || ${isFromHistory}) intent.data = null\n    ${anchor}`)
  })

const GRADLE_PROPERTIES = {
  // AsyncStorage is limited to 6 MB by default, and writes beyond that fail.
  AsyncStorage_db_size_in_MB: '64',
  // Minifying removes a class of the cast library that only the manifest names.
  'android.enableMinifyInReleaseBuilds': 'false',
}
const setGradleProperties = config =>
  withGradleProperties(config, file => {
    const others = file.modResults.filter(({key}) => !(key in GRADLE_PROPERTIES))
    file.modResults = [...others, ...Object.entries(GRADLE_PROPERTIES).map(([key, value]) => ({type: 'property', key, value}))]
    return file
  })

// When headphones are unplugged, expo-video keeps playing through the loudspeaker. A media key event pauses it.
const pauseWithoutHeadphones = config =>
  withMainApplication(config, file => {
    const anchor = 'ApplicationLifecycleDispatcher.onApplicationCreate(this)\n'
    return replaceOnce(
      file,
      anchor,
      `${anchor}    registerReceiver(object : android.content.BroadcastReceiver() {
      override fun onReceive(context: android.content.Context, intent: android.content.Intent) {
        val audio = context.getSystemService(android.media.AudioManager::class.java)
        for (action in listOf(android.view.KeyEvent.ACTION_DOWN, android.view.KeyEvent.ACTION_UP))
          audio?.dispatchMediaKeyEvent(android.view.KeyEvent(action, android.view.KeyEvent.KEYCODE_MEDIA_PAUSE))
      }
    }, android.content.IntentFilter(android.media.AudioManager.ACTION_AUDIO_BECOMING_NOISY))
`,
    )
  })

// Starts in portrait, even in a landscape car mount, because layouts are computed from the first window size. JavaScript unlocks rotation later.
const startInPortrait = config =>
  withAndroidManifest(config, file => {
    AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults).$['android:screenOrientation'] = 'portrait'
    return file
  })

// On iOS the Google log-in returns by a URL scheme made from the client id. An export reads this file before the environment variables are set.
const addGoogleUrlScheme = config => {
  const id = (process.env.EXPO_PUBLIC_GOOGLE_SIGNIN_IOS_CLIENT_ID ?? '').replace('.apps.googleusercontent.com', '')
  return {...config, plugins: [...config.plugins, ['@react-native-google-signin/google-signin', {iosUrlScheme: `com.googleusercontent.apps.${id}`}]]}
}

// Universal links and app links: short links open the application. Both systems verify this with a file on the links' host.
const addAppLinks = config => {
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

module.exports = ({config}) =>
  startInPortrait(pauseWithoutHeadphones(setGradleProperties(forgetOldLink(renameComponent(addAppLinks(addGoogleUrlScheme(config)))))))
