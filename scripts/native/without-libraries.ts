import { type ConfigPlugin, withPodfile, withSettingsGradle } from 'expo/config-plugins'

/** Leaves installed libraries out of an app that does not use them. */
const withoutLibraries: ConfigPlugin<string[]> = (config, names) => {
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

export default withoutLibraries

function replaceEach(text: string, changes: Record<string, string>) {
  return Object.entries(changes).reduce((changed, [old, next]) => {
    if (!changed.includes(old)) throw new Error(`Expo's template has no "${old.trim()}" any more.`)
    return changed.replace(old, next)
  }, text)
}
