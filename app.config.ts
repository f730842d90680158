import type { ExpoConfig } from 'expo/config'
import { withAndroidManifest } from 'expo/config-plugins'

const isCaregiver = process.env.EXPO_PUBLIC_APP_FLAVOR === 'caregiver'

/** Only the family app hands over to WeChat and Alipay, and is called back by them. */
const wechatAppId = isCaregiver ? undefined : process.env.EXPO_PUBLIC_WECHAT_APP_ID
const webOrigin = isCaregiver ? undefined : process.env.EXPO_PUBLIC_WEB_ORIGIN

/** `mark.png` is `icon.svg` without its ground, small enough for Android's round masks. */
const picture = (file: string) => `./assets/${isCaregiver ? 'caregiver' : 'family'}/${file}.png`
const iconGround = isCaregiver ? '#22684e' : '#fff8e7'

/** The map app, which plans routes. Phones tell only of apps that are named here. */
const MAP_SCHEME = 'qqmap'

const MICROPHONE_PURPOSE = isCaregiver
  ? '麦克风将用于上门服务的全程录音留证、活体认证口令录制与语音交互，请允许访问以继续。'
  : '麦克风将用于活体认证口令录制与语音交互，请允许访问以继续。'

/** Stores take each number once: it counts up with every upload. */
const build = process.env.APP_BUILD ?? '1'
if (!/^[1-9]\d*$/.test(build))
  throw new Error(`APP_BUILD has to be a whole number, not "${build}".`)

const name = isCaregiver ? '晴禾乐居护理端' : '晴禾乐居'

const config: ExpoConfig = {
  name,
  slug: isCaregiver ? 'qingheleju-caregiver' : 'qingheleju',
  version: '1.0.0',
  // Both apps answer the backend's "qingheleju://" links. What must reach one app on a phone that
  // has both, as Alipay's answer must, takes the app's own scheme.
  scheme: [
    isCaregiver ? 'qinghelejucaregiver' : 'qinghelejufamily',
    'qingheleju',
    ...(wechatAppId ? [wechatAppId] : []),
  ],
  icon: picture('icon'),
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  platforms: ['ios', 'android', 'web'],
  ios: {
    bundleIdentifier: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family',
    supportsTablet: false,
    buildNumber: build,
    appleTeamId: process.env.APPLE_TEAM_ID,
    ...(webOrigin && { associatedDomains: [`applinks:${new URL(webOrigin).host}`] }),
    infoPlist: {
      // The system's own buttons and pickers follow it.
      CFBundleDevelopmentRegion: 'zh_CN',
      CFBundleName: name,
      // Films turn in the full screen. STACK_OPTIONS keep every page upright.
      UISupportedInterfaceOrientations: [
        'UIInterfaceOrientationPortrait',
        'UIInterfaceOrientationLandscapeLeft',
        'UIInterfaceOrientationLandscapeRight',
      ],
      LSApplicationQueriesSchemes: [
        MAP_SCHEME,
        // Without the third, WeChat hands its answers over by the clipboard, and iOS asks each time.
        ...(isCaregiver
          ? []
          : ['weixin', 'weixinULAPI', 'weixinURLParamsAPI', 'alipay', 'alipays']),
      ],
    },
  },
  android: {
    package: isCaregiver ? 'com.qingheleju.caregiver' : 'com.qingheleju.family',
    versionCode: Number(build),
    adaptiveIcon: { foregroundImage: picture('mark'), backgroundColor: iconGround },
    // Expo's template and the libraries ask for these, and nothing here uses them.
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW', 'android.permission.VIBRATE'],
  },
  web: { bundler: 'metro', output: 'single', favicon: picture('favicon') },
  plugins: [
    ['expo-router', { asyncRoutes: { web: true, default: 'development' }, sitemap: false }],
    [
      'expo-splash-screen',
      { image: picture('mark'), imageWidth: 280, backgroundColor: iconGround },
    ],
    ['expo-secure-store', { faceIDPermission: false }],
    [
      'expo-location',
      {
        locationWhenInUsePermission:
          '定位将用于上门服务的地址匹配、就近服务站点展示与上门导航，请允许访问以继续。',
        locationAlwaysPermission: false,
        locationAlwaysAndWhenInUsePermission: false,
        // Never asked for, but the library can, and the App Store takes no app without a text for it.
        motionUsagePermission:
          '晴禾乐居不读取您的运动与健身数据。定位组件带有这项功能，系统要求在此说明。',
      },
    ],
    [
      './scripts/native/change-template',
      // Caregivers neither pay in their app nor log in by another one.
      { leftOut: isCaregiver ? ['expo-native-wechat', '@uiw/react-native-alipay'] : [] },
    ],
    ...(isCaregiver ? [] : ['expo-native-wechat']),
    // A service is recorded to its end, also with the screen off.
    [
      'expo-audio',
      {
        microphonePermission: MICROPHONE_PURPOSE,
        recordAudioAndroid: true,
        enableBackgroundRecording: isCaregiver,
        enableBackgroundPlayback: false,
      },
    ],
    // The texts follow PERMISSION_PURPOSE in src/device/permission-notice.ts.
    [
      'expo-image-picker',
      {
        cameraPermission: '相机将用于实名认证拍照、活体核验与照护资料上传，请允许访问以继续。',
        microphonePermission: MICROPHONE_PURPOSE,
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
