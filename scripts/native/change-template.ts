import {
  type ConfigPlugin,
  withAppBuildGradle,
  withPodfile,
  withSettingsGradle,
} from 'expo/config-plugins'

/** Makes the native projects differ from Expo's template. `leftOut` names unused libraries. */
const changeTemplate: ConfigPlugin<{ leftOut: string[] }> = (config, { leftOut }) =>
  linkWithout(signAndroid(config), leftOut)

export default changeTemplate

/** Signs releases with the store's key, which stays outside the project: Gradle asks for it. */
const signAndroid: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (changed) => {
    changed.modResults.contents = replaceEach(changed.modResults.contents, {
      'signingConfigs {\n': `signingConfigs {
        release {
            storeFile file(System.getenv('ANDROID_KEYSTORE') ?: 'debug.keystore')
            storePassword System.getenv('ANDROID_KEYSTORE_PASSWORD') ?: 'android'
            keyAlias System.getenv('ANDROID_KEY_ALIAS') ?: 'androiddebugkey'
            keyPassword System.getenv('ANDROID_KEY_PASSWORD') ?: 'android'
        }
`,
      'signed-apk-android.\n            signingConfig signingConfigs.debug':
        'signed-apk-android.\n            signingConfig signingConfigs.release',
    })
    return changed
  })

const linkWithout: ConfigPlugin<string[]> = (config, names) => {
  if (names.length === 0) return config
  const list = names.map((name) => `'${name}'`).join(', ')
  const android = withSettingsGradle(config, (changed) => {
    changed.modResults.contents = replaceEach(changed.modResults.contents, {
      'expoAutolinking.useExpoModules()': `expoAutolinking.exclude = [${list}]\nexpoAutolinking.useExpoModules()`,
      '(expoAutolinking.rnConfigCommand)': `(expoAutolinking.rnConfigCommand + ['--exclude', ${list}])`,
    })
    return changed
  })
  return withPodfile(android, (changed) => {
    changed.modResults.contents = replaceEach(changed.modResults.contents, {
      'use_expo_modules!\n': `use_expo_modules!(exclude: [${list}])\n`,
      "'react-native-config',\n": `'react-native-config', '--exclude', ${list},\n`,
    })
    return changed
  })
}

function replaceEach(text: string, changes: Record<string, string>) {
  return Object.entries(changes).reduce((changed, [old, next]) => {
    if (!changed.includes(old)) throw new Error(`Expo's template has no "${old.trim()}" any more.`)
    return changed.replace(old, next)
  }, text)
}
