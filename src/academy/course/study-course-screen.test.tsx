import { arriveAt, failRead, gone, pass, press, retry, see, seeFailure, told } from '@test/gestures'
import { shownPlayers } from '@test/phone'
import { renderApp } from '@test/render-app'
import { act, fireEvent, screen, waitFor, within } from 'expo-router/testing-library'
import { AppState, RefreshControl } from 'react-native'
import { Toast } from '@/core/toast/toast'

process.env.EXPO_PUBLIC_APP_FLAVOR = 'caregiver'

const login = { role: 'caregiver', phone: '13800000101' } as const
const COURSE = '/caregiver/study-course?taskId=2'

/** Starts the film. Her first press comes before the player's script. */
async function playFilm() {
  fireEvent.press(await screen.findByLabelText(/翻身操作示范/))
  fireEvent.press(screen.getByLabelText('播放'))
  await waitFor(() => expect(shownPlayers[0]?.playing).toBe(true))
  return shownPlayers[0]!
}

test('film, article and quiz lead to the exam; a completion that fails is offered again', async () => {
  const { levers } = await renderApp('/caregiver/learning', { login })
  await press(/开始学习/)
  await see('完成全部章节后可参加结业考试')

  const film = await playFilm()
  act(() => film.reach(199))
  await see('3:19')
  expect(screen.queryByText('完成学习')).toBeNull()
  levers.planFault({ path: '/api/v1/caregiver/study/chapters/1/complete', status: 500, times: 2 })
  act(() => film.reach(199.3))
  await told('提示')
  expect(screen.queryByText('本章节已完成')).toBeNull()
  // What was watched is not lost by leaving the chapter.
  await press('返回章节列表')
  await press(/翻身操作示范/)
  await press('完成学习')
  await see('本章节已完成')
  await press('返回章节列表')
  await see('1/3 章节 · 33%')

  await press(/皮肤观察要点/)
  await press('完成学习')
  await see('本章节已完成')
  await press('返回章节列表')

  await press(/压疮预防小测/)
  await see('压疮预防小测 · 共 3 题')
  await press('提交测试')
  await told('请完成所有题目后再提交')
  for (const group of screen.getAllByLabelText(/（[单多]选）$/)) {
    fireEvent.press(
      within(group)
        .getAllByRole(/radio|checkbox/)
        .at(-1)!,
    )
  }
  levers.planFault({ path: '/api/v1/caregiver/study/chapters/3/quiz', status: 500, times: 2 })
  await press('提交测试')
  await told('提示')
  await press('提交测试')
  await see('答案解析')
  await press('返回章节列表')
  await see(/随堂测试（3 题） · 得分 \d+/)
  await press(/全部章节已完成，可参加结业考试/)
  await arriveAt('/caregiver/study-exam')
})

test('a film pauses out of sight, goes on where it broke off, and says when it cannot', async () => {
  const backend = await renderApp(COURSE, {
    login,
    before: (it) => failRead(it, '/api/v1/caregiver/study/tasks/2/detail'),
  })
  await seeFailure()
  backend.levers.clearFaults()
  await retry()
  const film = await playFilm()
  act(() => jest.mocked(AppState.addEventListener).mock.lastCall?.[1]('inactive'))
  expect(film.playing).toBe(false)

  await press('播放')
  act(() => film.reach(70))
  act(() => film.fail())
  await waitFor(() => expect(shownPlayers[0]).not.toBe(film))
  expect(shownPlayers[0]).toMatchObject({ currentTime: 70, playing: true })

  act(() => shownPlayers[0]!.fail())
  await see('视频加载失败')
  await retry()
  await gone('视频加载失败')
  expect(shownPlayers[0]).toMatchObject({ currentTime: 70 })
})

test('a pull that fails is told once', async () => {
  const toast = jest.spyOn(Toast, 'show')
  const { levers } = await renderApp(COURSE, { login })
  await see(/翻身操作示范/)
  levers.planFault({ path: '/api/v1/caregiver/study/*', lost: 'request', times: 2 })
  await act(async () => screen.UNSAFE_getByType(RefreshControl).props.onRefresh())
  await see('网络异常，请检查网络后重试')
  await pass(6000)
  expect(toast).toHaveBeenCalledTimes(1)
  toast.mockRestore()
})
