import { randomUUID } from 'node:crypto'
import type { AiAssistantConfig, AiProviderSwitch } from '@/console/assistant/assistant-types'
import { ASSISTANT_STAFF } from '@/console/shell/rights'
import { badField } from '../../core/answer'
import { choiceField, type Fields, limitedText, numberField, wholeField } from '../../core/body'
import { localTime } from '../../core/clock'
import { ADMINS, NATIONAL_ADMINS, staffName } from '../../core/guard'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import { collection, type Db, type Row } from '../../core/store'
import { refuseOutdated, withVersion } from '../../core/versions'
import { connectionFailure } from '../connection-tests'

/** `rates` are yuan for a million tokens, in and out. */
export const PROVIDERS = [
  { id: 'doubao', label: '豆包', defaultModel: 'doubao-seed-2-0-pro-260215', rates: [3.2, 16] },
  { id: 'qwen', label: '通义千问', defaultModel: 'qwen-plus', rates: [0.8, 2] },
  { id: 'glm', label: '智谱', defaultModel: 'glm-4-plus', rates: [5, 5] },
  { id: 'minimax', label: 'MiniMax', defaultModel: 'MiniMax-M2', rates: [2.1, 8.4] },
] as const

interface AiSettings extends Row {
  provider: string
  model: string
  baseUrl: string
  /** Through `secrets`. Picture generation uses it too. */
  lockedKey?: string
  enabled: boolean
  temperature: number
  maxTokens: number
  topK: number
  timeoutMs: number
  /** 0: for ever. */
  retentionDays: number
}

const saved = collection<AiSettings>('ai_settings')
const switches = collection<AiProviderSwitch>('ai_provider_switches')

export const aiSettingsOf = (db: Db) => db(saved).get(1)!

const PATH = '/api/v1/admin/config/ai'

export const aiSettings: Area = {
  name: 'ai-settings',
  routes(api, _blobs, { secrets }) {
    const formPart = ({ lockedKey, ...settings }: AiSettings) => ({
      ...pick(settings, [
        'provider',
        'model',
        'baseUrl',
        'enabled',
        'retentionDays',
        'temperature',
        'maxTokens',
        'topK',
        'timeoutMs',
      ]),
      keyMasked: secrets.echo(lockedKey),
    })

    api.get(
      PATH,
      ADMINS,
      ({ db }): AiAssistantConfig => ({
        ...withVersion(formPart(aiSettingsOf(db))),
        providers: PROVIDERS.map((provider) => pick(provider, ['id', 'label', 'defaultModel'])),
      }),
    )

    api.put(
      PATH,
      { ...NATIONAL_ADMINS, action: '保存 AI 接入配置' },
      ({ db, body, request, caller, now, logAs }) => {
        const old = aiSettingsOf(db)
        refuseOutdated(request, formPart(old))
        const lockedKey = secrets.revise(old.lockedKey, body.apiKey)
        const { provider, model, enabled } = db(saved).update(1, { ...settingsOf(body), lockedKey })
        if (provider !== old.provider) {
          db(switches).insert({
            fromProvider: old.provider,
            toProvider: provider,
            operator: staffName(caller),
            reason: `AI 接入配置改用 ${model}`,
            createdAt: localTime(now),
          })
        }
        logAs(`${provider} / ${model}，${enabled ? '启用' : '停用'}`)
        return { ok: true }
      },
    )

    api.post(`${PATH}/test`, { ...ADMINS, onlyReads: true }, ({ db }) => {
      const { provider, model, lockedKey } = aiSettingsOf(db)
      if (!lockedKey) return { status: 'not_configured', message: '请先保存 API Key', provider }
      const outcome = connectionFailure(db, 'text') ?? { status: 'valid', message: '模型应答正常' }
      return { ...outcome, provider, model, latencyMs: 320 }
    })

    api.get('/api/v1/admin/ai/provider-logs', ASSISTANT_STAFF, ({ db }) => ({
      list: db(switches)
        .page({ limit: 100 })
        .list.map((one) =>
          pick(one, ['id', 'fromProvider', 'toProvider', 'operator', 'reason', 'createdAt']),
        ),
    }))
  },

  settings(db, { secrets }) {
    db(saved).insert({
      provider: PROVIDERS[0].id,
      model: PROVIDERS[0].defaultModel,
      baseUrl: '',
      // No provider is called here, so any key will do.
      lockedKey: secrets.lock(randomUUID()),
      enabled: true,
      temperature: 0.7,
      maxTokens: 1024,
      topK: 4,
      timeoutMs: 30_000,
      retentionDays: 7,
    })
  },
}

function settingsOf(body: Fields) {
  const provider = PROVIDERS.find(({ id }) => id === body.provider)
  if (!provider) throw badField('请选择 Provider')
  const retentionDays = choiceField(body.retentionDays, [7, 30, 0], '请选择会话保留时长')
  const baseUrl = limitedText(body.baseUrl, 300, 'Base URL')
  if (baseUrl && !(/^https?:\/\//.test(baseUrl) && URL.canParse(baseUrl))) {
    throw badField('Base URL 须为 http:// 或 https:// 开头的地址')
  }
  return {
    provider: provider.id,
    model: limitedText(body.model, 100, '模型名') || provider.defaultModel,
    baseUrl,
    enabled: body.enabled === true,
    temperature: numberField(body.temperature, { most: 2 }, 'Temperature 须为 0 到 2 之间的数字'),
    maxTokens: wholeField(body.maxTokens, 64, 32_768, 'Max Tokens'),
    topK: wholeField(body.topK, 1, 20, 'Top K'),
    timeoutMs: wholeField(body.timeoutMs, 1000, 120_000, '超时(ms)'),
    retentionDays,
  }
}
