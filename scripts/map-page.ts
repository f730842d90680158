// `npm run map-page` follows each change of src/device/map/page.
import { writeFileSync } from 'node:fs'
import { main } from './command'
import { buildMapScripts, MAP_SCRIPTS } from './map-scripts'

main(async () => writeFileSync(MAP_SCRIPTS, buildMapScripts()))
