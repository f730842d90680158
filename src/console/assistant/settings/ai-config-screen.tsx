import { ConsolePage, Line, Loaded } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { aiConfig } from '../assistant-requests'
import { PictureSection } from '../pictures/picture-section'
import { TextModelSettings } from './text-model-settings'

export function AdminAiConfig() {
  const router = useSafeRouter()
  const config = useScreenQuery(aiConfig)
  return (
    <ConsolePage title="AI 接入配置" onBack={() => router.backOr('/admin/config')}>
      <Line tone="muted">
        智能客服后端统一走
        /api/v1/ai/chat（家属端与护理端共用），大模型仅能依据知识库检索出的真实条目作答，不编造价格/资质/政策。
        {'\n'}
        API Key 加密存储，保存后页面与日志均不回显明文；改动下一次客服对话即时生效。
      </Line>
      <Loaded query={config}>
        {(saved) => <TextModelSettings config={saved} query={config} />}
      </Loaded>
      {config.data ? <PictureSection /> : null}
    </ConsolePage>
  )
}
