import type { ExpoConfig } from 'expo/config'
import { withAndroidManifest } from 'expo/config-plugins'

const isCaregiver = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'

/** Only the family app hands over to WeChat and Alipay, and is called back by them. */
const wechatAppId = isCaregiver ? undefined : process.env.EXPO_PUBLIC_WECHAT_APP_ID
const webOrigin = isCaregiver ? undefined : process.env.EXPO_PUBLIC_WEB_ORIGIN

/** The map app, which plans routes. Phones tell only of apps that are named here. */
const MAP_SCHEME = 'qqmap'

const config: ExpoConfig = {
  name: isCaregiver ? '晴禾乐居护理端' : '晴禾乐居',
  slug: isCaregiver ? 'qingheleju-caregiver' : 'qingheleju',
  version: '1.0.0',
  scheme: ['qingheleju', ...(wechatAppId ? [wechatAppId] : [])],
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  platforms: ['ios', 'android', 'web'],
  ios: {
    bundleIdentifier: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family',
    supportsTablet: false,
    ...(webOrigin && { associatedDomains: [`applinks:${new URL(webOrigin).host}`] }),
    infoPlist: {
      LSApplicationQueriesSchemes: [
        MAP_SCHEME,
        ...(isCaregiver ? [] : ['weixin', 'weixinULAPI', 'alipay', 'alipays']),
      ],
    },
  },
  android: { package: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family' },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    ['expo-router', { asyncRoutes: { web: true, default: 'development' }, sitemap: false }],
    ['expo-secure-store', { faceIDPermission: false }],
    [
      'expo-location',
      {
        locationWhenInUsePermission:
          '定位将用于上门服务的地址匹配、就近服务站点展示与上门导航，请允许访问以继续。',
        locationAlwaysPermission: false,
        locationAlwaysAndWhenInUsePermission: false,
        motionUsagePermission: false,
      },
    ],
    ...(isCaregiver ? [] : ['expo-native-wechat']),
    // The texts are those of PERMISSION_PURPOSE in src/device/permission-notice.ts.
    [
      'expo-image-picker',
      {
        cameraPermission: '相机将用于实名认证拍照、活体核验与照护资料上传，请允许访问以继续。',
        microphonePermission: '麦克风将用于活体认证口令录制与语音交互，请允许访问以继续。',
        photosPermission: '相册将用于选择照片、证件图片等文件上传，请允许访问以继续。',
      },
    ],
  ],
  experiments: { reactCompiler: true, typedRoutes: false },
}

export default withAndroidManifest(config, (changed) => {
  const { manifest } = changed.modResults
  const intent = {
    action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
    data: [{ $: { 'android:scheme': MAP_SCHEME } }],
  }
  manifest.queries = [...(manifest.queries ?? []), { intent: [intent] }]
  return changed
})
