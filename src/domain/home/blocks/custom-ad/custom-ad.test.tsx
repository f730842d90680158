/*
 * Checks which typed colours get through, what each kind of rich block turns into, and which parts
 * the two card layouts have. The colour cases call `safeColor` directly, while the others render a
 * component and read the texts on the screen.
 */
import { fireEvent, render, screen } from '@testing-library/react-native'
import { type RichBlock, safeColor } from './custom-ad'
import { CustomAdCard } from './custom-ad-card'
import { RichTextRenderer } from './rich-text'

// Spaces are trimmed before the match, so the padded value passes with its case kept. Five and
// eight digits are refused, since only three or six count.
test.each([
  ['#abc', '#abc'],
  [' #A1B2C3 ', '#A1B2C3'],
  ['red', '#fff'],
  ['#12345', '#fff'],
  ['#11223344', '#fff'],
  ['rgb(1,2,3)', '#fff'],
  [undefined, '#fff'],
])('the colour %p is drawn as %s', (value, drawn) => {
  expect(safeColor(value, '#fff')).toBe(drawn)
})

test('rich text draws what it knows, the rest as a paragraph, and no picture of the device', () => {
  const blocks = [
    { kind: 'h2', text: '<b>标题</b>' },
    null,
    { kind: 'ol', items: ['预约', '上门'] },
    { kind: 'ul', items: ['毛巾'] },
    { kind: 'image', src: 'file:///1.jpg', caption: '没传完' },
    { kind: 'image', src: 'HTTPS://a.cn/1.jpg', caption: '浴室' },
    { kind: 'script', text: 'alert(1)' },
  ] as RichBlock[]
  render(<RichTextRenderer blocks={blocks} />)
  // The pattern matches every text that is not empty, so the list below also pins the order and
  // the list marks. The null entry and the file: picture leave nothing, not even the caption.
  const texts = screen.getAllByText(/./).map(({ props }) => props.children)
  expect(texts).toEqual([
    '<b>标题</b>',
    '1.',
    '预约',
    '2.',
    '上门',
    '·',
    '毛巾',
    '浴室',
    'alert(1)',
  ])
})

test('an ad is one button; the small one has no text body and no call to action', () => {
  const onPress = jest.fn()
  const data = {
    mainTitle: '助浴首单',
    badgeText: '新客',
    buttonText: '立即预约',
    textColor: '#123456',
    richBlocks: [{ kind: 'p', text: '正文' }] as RichBlock[],
  }
  const { rerender } = render(<CustomAdCard data={data} onPress={onPress} />)
  // Neither text has a handler of its own: both presses climb to the surrounding Press.
  fireEvent.press(screen.getByText('立即预约'))
  fireEvent.press(screen.getByText('正文'))
  expect(onPress).toHaveBeenCalledTimes(2)

  rerender(<CustomAdCard layout="mini" data={data} />)
  expect(screen.getByText('新客')).toBeOnTheScreen()
  expect(screen.queryByText(/立即预约|正文/)).toBeNull()
  expect(screen.getByText('助浴首单')).toHaveStyle({ color: '#123456' })
  rerender(<CustomAdCard layout="mini" data={{ ...data, coverUrl: 'https://a.cn/1.jpg' }} />)
  expect(screen.getByText('助浴首单')).toHaveStyle({ color: '#ffffff' })
})
