import type { ExpoConfig } from 'expo/config'

const isCaregiver = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'

const config: ExpoConfig = {
  name: isCaregiver ? '晴禾乐居护理端' : '晴禾乐居',
  slug: isCaregiver ? 'qingheleju-caregiver' : 'qingheleju',
  version: '1.0.0',
  scheme: 'qingheleju',
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  platforms: ['ios', 'android', 'web'],
  ios: {
    bundleIdentifier: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family',
    supportsTablet: false,
  },
  android: { package: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family' },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ['expo-router', { asyncRoutes: { web: true, default: 'development' } }],
    ['expo-secure-store', { faceIDPermission: false }],
  ],
  experiments: { reactCompiler: true, typedRoutes: false },
}

export default config
