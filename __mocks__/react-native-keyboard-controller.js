// The library refuses to load without its native part; it brings its own stand-in.
module.exports = {
  ...require('react-native-keyboard-controller/jest'),
  KeyboardAvoidingView: require('../test/phone').KeyboardAvoidingView,
}
