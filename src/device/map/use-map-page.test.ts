import { renderHook } from '@testing-library/react-native'
import { commandScript } from './map-page'
import { type MapViewProps, useMapPage } from './use-map-page'

const say = (type: string, payload: object = {}) => JSON.stringify({ type, payload })

function openMap(props: Partial<MapViewProps> = {}) {
  const commands: Record<string, unknown>[] = []
  const run = (command: string) => commands.push(JSON.parse(command))
  const view = renderHook((changed: Partial<MapViewProps>) =>
    useMapPage({ mapKey: '', ...props, ...changed }, run),
  )
  return { commands, receive: view.result.current, change: view.rerender }
}

test('commands wait for the page and come in the order in which they were made', () => {
  const { commands, receive, change } = openMap({
    initialRegion: { lat: 29.56, lng: 106.55 },
    accuracyCircle: { lat: 29.56, lng: 106.55, radius: 80 },
  })
  const markers = [{ id: 'me', lat: 29.56, lng: 106.55, title: '我的位置', color: 'blue' }]
  change({ markers })
  expect(commands).toEqual([])

  receive(say('ready'))
  expect(commands).toEqual([
    { type: 'markers', markers: [] },
    { type: 'center', lat: 29.56, lng: 106.55, zoom: 12 },
    { type: 'circle', circle: { lat: 29.56, lng: 106.55, radius: 80 } },
    { type: 'markers', markers: [{ ...markers[0], subtitle: '', color: '#3478f6' }] },
  ])

  commands.length = 0
  change({
    markers: [...markers],
    initialRegion: { lat: Number.NaN, lng: 106.55 },
    accuracyCircle: { lat: 29.56, lng: 106.55, radius: 0 },
  })
  expect(commands).toEqual([{ type: 'circle', circle: null }])
})

test('only known messages of the page reach the screen', () => {
  const onMarkerPress = jest.fn()
  const onRegionChange = jest.fn()
  const { receive } = openMap({ onMarkerPress, onRegionChange })
  for (const noise of ['{', 'null', '7', undefined, say('other')]) receive(noise)
  receive(say('markerPress', { id: 7, lat: '29.5', lng: 106.5, title: '王秀英' }))
  receive(say('regionChange', { lat: 29.6, lng: 106.6, zoom: 14 }))
  expect(onMarkerPress.mock.calls).toEqual([
    [{ id: '7', lat: 29.5, lng: 106.5, title: '王秀英', subtitle: '' }],
  ])
  expect(onRegionChange.mock.calls).toEqual([[{ lat: 29.6, lng: 106.6, zoom: 14 }]])
})

test('a command reaches the page unchanged, whatever its texts hold', () => {
  const command = JSON.stringify({ title: '"\\\n</script><!--\u2028\u2029\'`' })
  const script = commandScript(command)
  expect(script).not.toMatch(/[<\u2028\u2029\n]/)
  const mapCommand = jest.fn()
  new Function('window', script)({ mapCommand })
  expect(mapCommand).toHaveBeenCalledWith(command)
})
