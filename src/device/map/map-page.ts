import { LOCAL_MAP_SCRIPT, LOCAL_MAP_STYLE } from './local-map'
import { MAP_PAGE_SCRIPT } from './map-page-script'

const SDK_URL = process.env.EXPO_PUBLIC_MAP_SDK_URL || 'https://map.qq.com/api/gljs'

/** The web page that draws the map. Without a key it loads nothing from outside. */
export function mapPage(mapKey: string): string {
  const service = mapKey
    ? `<script src="${inAttribute(`${SDK_URL}?v=1.exp&key=${encodeURIComponent(mapKey)}`)}"></script>`
    : `<style>${LOCAL_MAP_STYLE}</style><script>${LOCAL_MAP_SCRIPT}</script>`
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<title>地图</title>
<style>
html, body, #map { width: 100%; height: 100%; margin: 0; overflow: hidden }
body { font-family: system-ui, sans-serif }
</style>
</head>
<body>
<div id="map"></div>
${service}
<script>${MAP_PAGE_SCRIPT}</script>
</body>
</html>`
}

/** The script that hands a command to the page: any text arrives as it is. */
export const commandScript = (command: string) => `window.mapCommand(${inScript(command)});true`

/** JSON may hold what would end a script or, in older web views, a line of it. */
const inScript = (text: string) =>
  JSON.stringify(text).replace(
    /[<\u2028\u2029]/g,
    (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

const inAttribute = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;')
