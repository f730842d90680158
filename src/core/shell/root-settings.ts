import { LogBox } from 'react-native'

// Maps are web pages here: a missing native map module is no news to a developer.
LogBox.ignoreLogs([
  /Cannot find native module '\w*Map\w*'/,
  /['"]\w*Map\w*['"] (was not|could not be) found/,
])
