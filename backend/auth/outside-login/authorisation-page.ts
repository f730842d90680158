import { escaped, testPage } from '../../meta/test-page'

interface Shown {
  /** What the account is wanted for, and the script that sees to it: a login, unless said. */
  purpose?: string
  script?: string
  /** For the script. */
  data: Record<string, string>
  channelName: string
  users: readonly { id: string; name: string }[]
}

const TITLE = '测试环境授权页'

/** Where somebody without the WeChat or Alipay app chooses who to be there. */
export const authorisationPage = ({
  purpose = '登录',
  script = SCRIPT,
  data,
  channelName,
  users,
}: Shown) =>
  testPage({
    title: TITLE,
    script,
    body: `<p>晴禾乐居请求使用您的${escaped(channelName)}账号${purpose}。本页代替${escaped(channelName)}客户端，请选择一个测试用户。</p>
<form ${Object.entries(data)
      .map(([name, value]) => `data-${name}="${escaped(value)}"`)
      .join(' ')}>
${users
  .map(
    ({ id, name }, index) =>
      `<label><input type="radio" name="user" value="${escaped(id)}"${index ? '' : ' checked'}>${escaped(name)}</label>`,
  )
  .join('\n')}
<p role="alert"></p>
<button>同意授权</button>
<button type="button" class="plain">拒绝</button>
</form>`,
  })

export const expiredPage = (step = '登录') =>
  testPage({
    title: TITLE,
    status: 410,
    body: `<p>授权链接已失效，请返回晴禾乐居重新${step}。</p>`,
  })

/** The script of a page that binds an account and leads nowhere: it ends on one of two texts. */
export const bindingScript = ({ cancelled, bound }: { cancelled: string; bound: string }) => `
const form = document.querySelector('form')
const end = (text) => form.replaceWith(Object.assign(document.createElement('p'), { textContent: text }))
form.querySelector('.plain').onclick = () => end(${JSON.stringify(cancelled)})
form.onsubmit = async (event) => {
  event.preventDefault()
  const button = form.querySelector('button')
  button.disabled = true
  try {
    const answer = await fetch(location.pathname, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ ticket: form.dataset.ticket, userId: form.user.value }),
    })
    if (!answer.ok) throw new Error((await answer.json()).message)
    end(${JSON.stringify(bound)})
  } catch (error) {
    form.querySelector('[role=alert]').textContent = error.message
    button.disabled = false
  }
}
`

/**
 * The page hands the code to the app's window when that is behind it; else it logs in and leads
 * back.
 */
const SCRIPT = `
const form = document.querySelector('form')
const { ticket, channel, role, login, field } = form.dataset
const ask = async (path, body) => {
  const answer = await fetch(path, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  const data = await answer.json()
  if (!answer.ok) throw new Error(data.message)
  return data
}
const leave = (outcome) =>
  location.replace('/auth-callback?' + new URLSearchParams({ ...outcome, role }))
const tell = (outcome) => {
  opener.postMessage({ type: 'qingheleju-auth', channel, ...outcome }, location.origin)
  close()
}
form.querySelector('.plain').onclick = () =>
  opener ? tell({ error: 'cancelled' }) : leave({ error: '用户取消授权' })
form.onsubmit = async (event) => {
  event.preventDefault()
  const button = form.querySelector('button')
  button.disabled = true
  try {
    const { code } = await ask(location.pathname, { ticket, userId: form.user.value })
    if (opener) return tell({ code })
    const { token, profile, isNewUser } = await ask(login, { role, [field]: code })
    leave({ token, profile: JSON.stringify(profile), isNewUser })
  } catch (error) {
    form.querySelector('[role=alert]').textContent = error.message
    button.disabled = false
  }
}
`
