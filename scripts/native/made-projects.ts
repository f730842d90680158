import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { EXPO, type Flavor, QUIET_EXPO } from '../build'
import { runNode, Stop } from '../command'

const SOURCES = ['package.json', 'app.config.ts', 'assets', 'modules', 'scripts/native']

export const SAMPLE_SETTINGS = {
  APP_BUILD: '42',
  APPLE_TEAM_ID: 'TEAM123456',
  EXPO_PUBLIC_WEB_ORIGIN: 'https://www.example.com',
  EXPO_PUBLIC_WECHAT_APP_ID: 'wx0123456789abcdef',
}

/** Makes an app's native projects, as for a release but in a folder of their own. */
export async function makeProjects(flavor: Flavor) {
  const folder = mkdtempSync(join(tmpdir(), `${flavor}-`))
  process.on('exit', () => rmSync(folder, { recursive: true, force: true }))
  for (const source of SOURCES) cpSync(source, join(folder, source), { recursive: true })
  symlinkSync(resolve('node_modules'), join(folder, 'node_modules'), 'junction')
  const { ok, output } = await runNode([EXPO, 'prebuild', folder, '--no-install'], {
    ...QUIET_EXPO,
    ...SAMPLE_SETTINGS,
    CI: '1',
    EXPO_PUBLIC_APP_FLAVOR: flavor,
  })
  if (!ok) throw new Stop(output)
  return { folder, read: (path: string) => readFileSync(join(folder, path), 'utf8') }
}

export type Projects = Awaited<ReturnType<typeof makeProjects>>

export interface Library {
  name: string
  version: string
  /** Where its code for the platform lies. */
  folder: string
  /** Its build script: Gradle's for Android, a podspec for iOS. */
  script: string
  /** What it adds to the app's own manifest. Android only. */
  manifest: string
}

interface Linked {
  dependencies: Record<
    string,
    {
      root: string
      platforms: { android?: { sourceDir: string }; ios?: { podspecPath: string } }
    }
  >
}

interface LinkedModules {
  modules: {
    packageName: string
    packageVersion: string
    projects?: { sourceDir: string }[]
    pods?: { podName: string; podspecDir: string }[]
  }[]
}

const read = (path: string) => (existsSync(path) ? readFileSync(path, 'utf8') : '')

const versionIn = (root: string): string =>
  JSON.parse(readFileSync(join(root, 'package.json'), 'utf8')).version

const androidLibrary = (name: string, version: string, folder: string): Library => ({
  name,
  version,
  folder,
  script: read(join(folder, 'build.gradle')) || read(join(folder, 'build.gradle.kts')),
  manifest: read(join(folder, 'src/main/AndroidManifest.xml')),
})

const iosLibrary = (name: string, version: string, podspec: string): Library => ({
  name,
  version,
  folder: dirname(podspec),
  script: read(podspec),
  manifest: '',
})

/** The libraries that the made project of a platform links. */
export async function linkedLibraries({ folder, read }: Projects, platform: 'android' | 'ios') {
  const script = read(platform === 'android' ? 'android/settings.gradle' : 'ios/Podfile')
  const leftOut = script.match(/exclude(?: =|:) \[(.*)\]/)?.[1]?.match(/[^', ]+/g) ?? []

  const ask = async (command: string, on: string) => {
    const { ok, output } = await runNode([
      '--no-warnings',
      '--eval',
      "require('expo/bin/autolinking')",
      'expo-modules-autolinking',
      command,
      '--json',
      `--platform=${on}`,
      `--project-root=${folder}`,
      ...leftOut.map((name) => `--exclude=${name}`),
    ])
    if (!ok) throw new Stop(output)
    return JSON.parse(output)
  }
  const [libraries, modules]: [Linked, LinkedModules] = await Promise.all([
    ask('react-native-config', platform),
    ask('resolve', platform === 'ios' ? 'apple' : platform),
  ])
  return [
    ...Object.entries(libraries.dependencies).flatMap(
      ([
        name,
        {
          root,
          platforms: { android, ios },
        },
      ]) => [
        ...(android ? [androidLibrary(name, versionIn(root), android.sourceDir)] : []),
        ...(ios ? [iosLibrary(name, versionIn(root), ios.podspecPath)] : []),
      ],
    ),
    ...modules.modules.flatMap(({ packageName, packageVersion, projects = [], pods = [] }) => [
      ...projects.map(({ sourceDir }) => androidLibrary(packageName, packageVersion, sourceDir)),
      ...pods.map(({ podName, podspecDir }) =>
        iosLibrary(packageName, packageVersion, join(podspecDir, `${podName}.podspec`)),
      ),
    ]),
  ]
}
