// A family's first visit loads all that a library names, used or not. Browser builds do without
// these: here is which files ask for what, and how many KB (gzip) each line saves the visit. They get
// left-out.js instead, and the linter refuses the same in the app's code (lint/left-out.grit).
const LEFT_OUT = {
  // 42 KB: two libraries that take colours apart, while ours are variables; the phones' own screens.
  '': /^(color|culori|react-native-screens)$/,
  // 3 KB
  '@tanstack/':
    /\/(hydration|HydrationBoundary|queriesObserver|streamedQuery|useQueries|useSuspense\w+)\.js$/,
  // 19 KB
  'expo-router/build/':
    /\/(\w*StaticNavigation|ErrorBoundary|HeaderSearchBar|HrefPreview|LinkWithPreview|react-helmet-async\/lib|\w*Sitemap|StackToolbar|standard-navigation|toolbar|useLoaderData)$/,
  // 3 KB each: the router has its own.
  'expo-router/build/react-navigation/native/index.js': /\/NavigationContainer$/,
  'expo-router/build/react-navigation/core/index.js': /\/get(StateFromPath|PathFromState)$/,
  // 0.6 KB
  'react-native-web/dist/vendor/react-native/Animated/Animated.js': /\/Animated\w+List$/,
  // 12 KB
  'react-native-web/dist/index.js':
    /\/(Button|CheckBox|ImageBackground|KeyboardAvoidingView|LayoutAnimation|Modal|PanResponder|Picker|ProgressBar|SafeAreaView|Share|Switch|Touchable\w*)$/,
}

exports.isLeftOut = (asking, name) =>
  Object.entries(LEFT_OUT).some(
    ([from, names]) =>
      names.test(name) && asking.replaceAll('\\', '/').includes(`/node_modules/${from}`),
  )
