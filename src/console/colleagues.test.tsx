import { press, SOON, see, textIn, told, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen, waitFor } from 'expo-router/testing-library'

type Case = {
  page: string
  /** The collection and the id of the record that two people edit. */
  record: [name: string, id: number]
  /** Leads from the page to the record's row. */
  before?: () => Promise<unknown>
  /** Opens the form: the last button of this name. */
  edit?: string
  /** The field that the colleague changes, and what he writes there: before it opens, and after. */
  theirs: [label: string | RegExp, field: string, first: string | number, then: string | number]
  mine: [label: string | RegExp, field: string, text: string, stored?: unknown]
  save?: string
}

const CASES: Case[] = [
  {
    page: '/admin/announcements',
    record: ['announcements', 1],
    theirs: [/^公告文本/, 'text', '今日暴雨', '今日大雪'],
    mine: ['有效期结束', 'endAt', '2099-01-01'],
  },
  {
    page: '/admin/paid-content',
    record: ['video_courses', 1],
    theirs: ['标题', 'title', '翻身', '翻身拍背'],
    mine: ['副标题', 'subtitle', '三步'],
    save: '保存草稿',
  },
  {
    page: '/admin/agreements',
    record: ['agreement_versions', 4],
    async before() {
      await press('历史版本')
      await press('回滚')
      await told('已回滚')
      await see('草稿')
    },
    theirs: ['请输入协议全文…', 'content', '甲\n乙', '甲\n丙'],
    mine: [/^版本说明/, 'summary', '更正'],
    save: '保存草稿',
  },
]

test.each(CASES)(
  '$page: a colleague’s work is read when the form opens, and not overwritten afterwards',
  async ({ page, record: [name, id], before, edit = '编辑', theirs, mine, save = '保存' }) => {
    const { levers } = await renderConsole(page)
    const [shown, field, first, then] = theirs
    const colleague = (value: unknown) =>
      levers.changeRecord({ name, id, changes: { [field]: value } })
    await before?.()
    await screen.findAllByRole('button', { name: edit }, SOON)
    colleague(first)
    await press(edit)
    await waitFor(() => expect(textIn(shown)).toBe(String(first)), SOON)

    type(mine[0], mine[2])
    colleague(then)
    await press(save)
    await told('内容刚刚被更新过，请先查看最新内容')
    await press('查看最新内容')
    expect(textIn(shown)).toBe(String(then))
    await press(save)
    const saved = { [field]: then, [mine[1]]: mine[3] ?? mine[2] }
    const stored = () => levers.records(name).find((one) => one.id === id)
    await waitFor(() => expect(stored()).toMatchObject(saved), SOON)
  },
)
