import { createHash } from 'node:crypto'
import { Answer } from '../../core/answer'

interface Shown {
  /** Data for the script: which login is asked for, and where its code goes. */
  data: Record<'ticket' | 'channel' | 'role' | 'login' | 'field', string>
  channelName: string
  users: readonly { id: string; name: string }[]
}

/** Where somebody without the WeChat or Alipay app chooses who to be there. */
export const authorisationPage = ({ data, channelName, users }: Shown) =>
  page(
    200,
    `<h1>测试环境授权页</h1>
<p>晴禾乐居请求使用您的${escaped(channelName)}账号登录。本页代替${escaped(channelName)}客户端，请选择一个测试用户。</p>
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
</form>
<script>${SCRIPT}</script>`,
  )

export const expiredPage = () =>
  page(410, '<h1>测试环境授权页</h1>\n<p>授权链接已失效，请返回晴禾乐居重新登录。</p>')

/** With the app's window behind it the page hands the code over; else it logs in and leads back. */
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

const STYLE = `
body { margin: 0 auto; max-width: 360px; padding: 32px 20px; background: #f2f7f4; color: #1e2b26;
  font: 16px/1.6 system-ui, sans-serif }
h1 { font-size: 22px }
label, button { display: block; box-sizing: border-box; width: 100%; min-height: 48px;
  margin-top: 12px; border: 1px solid #e3efe9; border-radius: 12px; background: #fff }
label { padding: 11px 16px }
input { margin-right: 12px }
[role=alert] { color: #dc2626 }
button { border-color: #2e7d5f; background: #2e7d5f; color: #fff; font: inherit; font-weight: 600 }
button.plain { background: none; color: #2e7d5f }
button:disabled { opacity: .5 }
`

const allowed = (text: string) => `'sha256-${createHash('sha256').update(text).digest('base64')}'`

const POLICY = [
  "default-src 'none'",
  `script-src ${allowed(SCRIPT)}`,
  `style-src ${allowed(STYLE)}`,
  "connect-src 'self'",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ')

const page = (status: number, body: string) =>
  new Answer(
    status,
    `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>测试环境授权页</title>
<style>${STYLE}</style>
<body>
${body}
`,
    {
      'content-type': 'text/html; charset=utf-8',
      'content-security-policy': POLICY,
      'cache-control': 'no-store',
      'referrer-policy': 'no-referrer',
    },
  )

const escaped = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)
