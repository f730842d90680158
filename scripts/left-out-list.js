// The first visit loads all that the router names, used or not. In browsers these stand in for
// libraries of which little is used, or which it would load in two versions …
const SMALL = {
  '@react-native/normalize-colors': require.resolve('@react-native/normalize-colors'),
  color: require.resolve('./small-color.js'),
  culori: require.resolve('./small-culori.js'),
  'react-native-screens': require.resolve('./small-screens.js'),
}
// … and left-out.js for what no screen needs: the files of a folder, and what they ask for in vain.
// The linter refuses both in the app's code (lint/left-out.grit).
const LEFT_OUT = {
  '@tanstack/':
    /\/(hydration|HydrationBoundary|queriesObserver|streamedQuery|useQueries|useSuspense\w+)\.js$/,
  'expo-router/build/':
    /\/(\w*StaticNavigation|ErrorBoundary|HeaderSearchBar|HrefPreview|LinkWithPreview|react-helmet-async\/lib|\w*Sitemap|StackToolbar|standard-navigation|toolbar|useLoaderData)$/,
  // The router has one of its own.
  'expo-router/build/react-navigation/native/index.js': /\/NavigationContainer$/,
  'expo-router/build/react-navigation/core/index.js': /\/get(StateFromPath|PathFromState)$/,
  'react-native-web/dist/vendor/react-native/Animated/Animated.js': /\/Animated\w+List$/,
  'react-native-web/dist/index.js':
    /\/(Button|CheckBox|ImageBackground|KeyboardAvoidingView|LayoutAnimation|Modal|PanResponder|Picker|ProgressBar|SafeAreaView|Share|Switch|Touchable\w*)$/,
}

const isLeftOut = (asking, name) =>
  Object.entries(LEFT_OUT).some(
    ([from, names]) =>
      names.test(name) && asking.replaceAll('\\', '/').includes(`/node_modules/${from}`),
  )

module.exports = { SMALL, isLeftOut }
