import { colors, palette, shadows } from '@/core/ui/theme'
// The scripts of the page are written in `page`, and `npm run map-page` puts them here as texts.
import { mapScript, plainService } from './page/built.json'

const SDK_URL = process.env.EXPO_PUBLIC_MAP_SDK_URL || 'https://map.qq.com/api/gljs'

const STYLE = `
:root { --surface: ${palette.white}; --shadow: ${shadows.floating}; --ink: ${colors.ink};
  --muted: ${colors.muted}; --accuracy: ${palette.mapAccuracy};
  --accuracy-edge: ${palette.mapAccuracyEdge} }
html, body, #map { width: 100%; height: 100%; margin: 0; overflow: hidden }
body { font-family: system-ui, sans-serif }
`

const PLAIN_MAP_STYLE = `
#map { position: relative; touch-action: none; user-select: none; -webkit-user-select: none;
  background: ${palette.mapGround}; cursor: grab }
#map:active { cursor: grabbing }
canvas { position: absolute; inset: 0; width: 100%; height: 100%; color: ${palette.mapGrid} }
.scale { position: absolute; left: 8px; bottom: 8px; padding: 2px 8px; border-radius: 8px;
  background: ${palette.mapScaleGround}; font-size: 13px; line-height: 18px; color: var(--muted) }
.circles, .pins, .bubble { position: absolute; top: 0; left: 0 }
.circles div { position: absolute; box-sizing: border-box; border-radius: 50%; pointer-events: none }
.pins button { position: absolute; padding: 0; border: 0; background: none; cursor: pointer;
  -webkit-tap-highlight-color: transparent }
.pins button::before { content: ""; position: absolute; inset: -6px -10px }
.pins img { display: block; pointer-events: none }
.pins span { position: absolute; top: 0; left: 0; max-width: 120px; overflow: hidden;
  padding: 0 2px; white-space: nowrap; text-overflow: ellipsis; font-size: 13px;
  line-height: 16px; color: var(--ink); pointer-events: none;
  text-shadow: 0 0 3px white, 0 0 3px white, 0 0 3px white }
.pins { z-index: 1 }
.bubble { z-index: 2 }
.bubble > div { position: absolute; bottom: 0; transform: translateX(-50%); cursor: default }
`

/** The web page that draws the map. Without a key it loads nothing from outside. */
export function mapPage(mapKey: string): string {
  const service = mapKey
    ? `<script src="${inAttribute(`${SDK_URL}?v=1.exp&key=${encodeURIComponent(mapKey)}`)}"></script>`
    : `<style>${PLAIN_MAP_STYLE}</style><script>${plainService}</script>`
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<title>地图</title>
<style>${STYLE}</style>
</head>
<body>
<div id="map"></div>
${service}
<script>${mapScript}</script>
</body>
</html>`
}

/** The script that hands a command to the page: any text arrives as it is. */
export const commandScript = (command: string) => `window.mapCommand(${inScript(command)});true`

/**
 * Writes a text into a script. JSON may hold what would end that or, in older web views, a line of
 * it.
 */
const inScript = (text: string) =>
  JSON.stringify(text).replace(
    /[<\u2028\u2029]/g,
    (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )

const inAttribute = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;')
