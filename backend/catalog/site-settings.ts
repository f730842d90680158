const guarantees = [
  { icon: 'shield-halved', title: '持证上岗', desc: '全部护理员持证，资质可查' },
  { icon: 'microphone', title: '全程录音', desc: '服务过程录音，安全可追溯' },
  { icon: 'heart-pulse', title: '双保险', desc: '服务意外险+第三方责任险' },
  { icon: 'store', title: '全国连锁', desc: '品牌连锁，标准化服务' },
]

const guide = [
  { icon: 'clipboard-list', title: '接单流程', desc: '查看工单→抢单→按时上门' },
  { icon: 'shield', title: '服务规范', desc: '打卡→录音→服务记录' },
  { icon: 'coins', title: '结算说明', desc: '完工即结算，可随时提现' },
]

interface Block {
  type: string
  title?: string
  [field: string]: unknown
}

/** A home page of blocks, top to bottom; each stands under its type. */
const page = (blocks: Block[]) => ({
  blockOrder: blocks.map(({ type }) => type),
  blocks: Object.fromEntries(
    blocks.map((block) => [block.type, { key: block.type, enabled: true, ...block }]),
  ),
})

/** The settings that every new store has, under the keys that the consoles write. */
export const siteSettings: Record<string, unknown> = {
  home_blocks: {
    family: page([
      { type: 'serviceGrid', title: '服务分类' },
      { type: 'comboBanner', title: '优选组合套餐', subtitle: '一键打包照护服务 ｜ 包月更省心' },
      { type: 'experienceAds', carousel: { enabled: true, interval: 3 } },
      {
        type: 'quickEntries',
        title: '优选套餐',
        items: [],
        hotEnabled: true,
        hotTitle: '热门服务',
      },
      {
        type: 'mallBanner',
        title: '适老商城',
        subtitle: '健康监测 · 护理耗材 · 营养保健 · 生活辅具',
        link: { type: 'mall', value: 'mall', label: '适老商城' },
        icon: 'cart-shopping',
      },
      { type: 'serviceGuarantee', title: '服务保障', items: guarantees },
      {
        type: 'articleSection',
        title: '居家养老指南',
        subtitle: '照护知识与实用技巧',
        limit: 6,
        link: { type: 'page', value: 'family-article-list', label: '全部文章' },
      },
    ]),
    caregiver: page([
      {
        type: 'myOrders',
        title: '我的订单',
        statuses: { pending: true, serving: true, done: true },
      },
      { type: 'currentTrip', buttonText: '进入行程' },
      {
        type: 'hallEntry',
        title: '抢单大厅',
        subtitle: '海量订单 快来接单',
        link: { type: 'hall', value: 'hall', label: '抢单大厅' },
      },
      {
        type: 'trainingEntry',
        title: '培训考核',
        subtitle: '提升技能 增加收入',
        link: { type: 'training', value: 'training', label: '考核学堂' },
      },
      { type: 'serviceGuide', title: '服务指南', items: guide },
    ]),
  },
  social_login: { wechat: true, alipay: true, apple: false, qq: false },
  site_filing: { show: true, text: '蜀ICP备00000000号' },
  hq_city: { id: 1, name: '成都' },
  platform_info: {
    slogan: '用心守护每一份信赖',
    versionText: 'v1.0.0',
    intro:
      '全国连锁居家养老服务平台，提供居家生活照料、专业医疗护理、康复理疗训练等一站式居家养老服务。',
    aboutText: '全国连锁居家养老服务平台',
    agreementText: '使用本平台即表示您同意用户服务协议与个人信息保护政策。',
    filingText: '蜀ICP备00000000号',
    companyName: '晴禾乐居养老服务有限公司',
    copyrightYears: '2025-2026',
    creditCode: '91510100MA00000000',
    icpNo: '蜀ICP备00000000号',
    supervisePhone: '400-000-0000',
  },
}
