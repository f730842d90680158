import { ConsolePage, Inline, Line, Loaded, Section } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { ChannelCard } from './channel-card'
import { channelsToEdit } from './channel-requests'

const LIMITS =
  '密钥/证书等敏感信息以 AES-256-GCM 加密落库，回显仅显示后 4 位；再次输入新值可覆盖。当前全站 env_mode=test，预下单失败会明确报错、绝不回退模拟支付；本段已打通真实预下单链路（按订单归属城市取渠道 + 支付宝手机网站支付/微信 H5 网关客户端），但商户号/密钥仍为官方示例占位值，尚未接入真实扣款，须按下方三步补齐真实密钥后方可收款。'
const GOING_LIVE =
  '第一步 运维在正式环境配置 PUBLIC_API_BASE_URL=https://正式域名 并确保 api 子域从占位页切到真实反代；第二步 超管在系统配置填支付宝开放平台真实 AppID / 应用私钥 / 支付宝公钥（证书模式需配套），先用沙箱验收；第三步 沙箱切生产并启用，微信待 APP 上架、支付申请重提通过后在同页填值启用。'

/** Headquarters' channels, or under "/branch" the city's. Who may save is for the backend to say. */
export function AdminPayChannelsScreen() {
  const query = useScreenQuery(channelsToEdit)
  const city = query.data?.find(({ scope, cityName }) => scope === 'city' && cityName)?.cityName
  return (
    <ConsolePage
      title="支付 / 代付渠道配置"
      subtitle="微信、支付宝收款与代付打款渠道参数 · 密钥加密存储"
      beside={
        city ? (
          <Inline>
            <Tag text={`本城：${city}（来自会话）`} tone="info" />
          </Inline>
        ) : null
      }
    >
      <Section icon="shield-halved" title="安全与上线说明（边界声明）">
        <Line quiet>{LIMITS}</Line>
        <Line quiet>
          <Line quiet strong tone="ink">
            上线切换三步：
          </Line>
          {GOING_LIVE}
        </Line>
      </Section>
      <Loaded query={query}>
        {(channels) =>
          channels.map((saved) => <ChannelCard key={saved.channel} saved={saved} query={query} />)
        }
      </Loaded>
    </ConsolePage>
  )
}
