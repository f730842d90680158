import type { CatalogEntry } from './taxonomy'

interface SectionRow {
  key: string
  title: string
  desc: string
  /** Whether several items can be picked for one combined order. */
  multi?: true
  /** The keys of the live items that the section lists. */
  groups?: string[]
  malls?: Extract<CatalogEntry, { kind: 'mall' }>[]
  /** The keys of the consult businesses that the section lists. */
  consults?: string[]
}

interface PageRows {
  sections: SectionRow[]
  tabs: { key: string; title: string; sectionKeys: string[] }[]
}

/**
 * Sections and tabs of each category page. The numbers in section and tab keys follow the order of
 * the home tiles, not the categories: page 5 holds the "c4-" sections.
 */
export const PAGE_ROWS: Record<number, PageRows> = {
  1: {
    sections: [
      {
        key: 'c1-lti',
        title: '长护险生活照护',
        desc: '饮食/排泄/移动/个人清洁全套生活类项目，支持多选组合下单',
        multi: true,
        groups: ['ltci'],
      },
      {
        key: 'c1-care',
        title: '持续陪护照护',
        desc: '陪诊/住院陪护/住家照护/夜间陪护等上门陪伴照护服务',
        groups: ['care'],
      },
      {
        key: 'c1-home',
        title: '居家生活服务',
        desc: '居家保洁/助餐助浴/理发修甲/衣物清洗/代办跑腿/陪伴探视等即时生活服务',
        groups: ['home_mix'],
      },
    ],
    tabs: [
      { key: 't1-lead', title: '长护险生活照护', sectionKeys: ['c1-lti'] },
      { key: 't1-care', title: '持续陪护照护', sectionKeys: ['c1-care'] },
      { key: 't1-home', title: '居家生活服务', sectionKeys: ['c1-home'] },
    ],
  },
  2: {
    sections: [
      {
        key: 'c2-lead',
        title: '三甲陪诊单品',
        desc: '持证陪诊师全程陪同就医',
        groups: ['solo'],
      },
      {
        key: 'c2-transition',
        title: '院后过渡专项',
        desc: '出院回家关键期专业衔接，医疗类需签署电子协议',
        groups: ['postop'],
      },
      {
        key: 'c2-lti',
        title: '长护险医养监测',
        desc: '体征监测与用药管理，支持多选组合下单',
        multi: true,
        groups: ['ltci'],
      },
      {
        key: 'c2-special',
        title: '专科护理增值',
        desc: '持证护士上门，医疗类服务需签署电子协议',
        groups: ['medical'],
      },
    ],
    tabs: [
      { key: 't2-lead', title: '三甲陪诊单品', sectionKeys: ['c2-lead'] },
      { key: 't2-transition', title: '院后过渡专项', sectionKeys: ['c2-transition'] },
      { key: 't2-lti', title: '长护险医养监测', sectionKeys: ['c2-lti'] },
      { key: 't2-special', title: '专科护理增值', sectionKeys: ['c2-special'] },
    ],
  },
  3: {
    sections: [
      {
        key: 'c3-lti',
        title: '长护险康复训练',
        desc: '关节/肌力/平衡/步态/吞咽全套项目，支持多选组合下单',
        multi: true,
        groups: ['ltci'],
      },
      {
        key: 'c3-rehab',
        title: '康复理疗专项',
        desc: '康复治疗师上门，一对一功能训练',
        groups: ['rehab'],
      },
      {
        key: 'c3-eval',
        title: '评估计划服务',
        desc: '长护险标准评估与照护计划项目，支持多选组合下单',
        multi: true,
        groups: ['eval'],
      },
    ],
    tabs: [
      { key: 't3-train', title: '康复训练单品', sectionKeys: ['c3-lti', 'c3-rehab'] },
      { key: 't3-eval', title: '评估计划服务', sectionKeys: ['c3-eval'] },
    ],
  },
  5: {
    sections: [
      {
        key: 'c4-renovation',
        title: '适老化改造',
        desc: '上门勘测后施工，改造类含安全风险评估',
        groups: ['reno'],
      },
      {
        key: 'c4-monitor',
        title: '智能安全托管',
        desc: '硬件对接 + 后台告警 + 人工回访',
        groups: ['monitor'],
      },
      {
        key: 'c4-assets',
        title: '辅具耗材配套',
        desc: '辅具适配指导 + 商城选购/租赁，含押金与归还说明',
        groups: ['asset'],
        malls: [
          {
            kind: 'mall',
            title: '老年辅具售卖',
            desc: '轮椅、助行器、扶手架等',
            category: '老年辅具',
          },
          {
            kind: 'mall',
            title: '老年辅具租赁',
            desc: '护理床、轮椅、制氧机月租',
            category: '辅具租赁',
          },
          {
            kind: 'mall',
            title: '护理耗材零售租赁',
            desc: '纸尿裤、护理垫等',
            category: '护理耗材',
          },
        ],
      },
    ],
    tabs: [
      { key: 't4-renovation', title: '适老化改造', sectionKeys: ['c4-renovation'] },
      { key: 't4-assets', title: '老年辅具', sectionKeys: ['c4-assets'] },
      { key: 't4-monitor', title: '智能安全托管', sectionKeys: ['c4-monitor'] },
    ],
  },
  6: {
    sections: [
      {
        key: 'c5-activity',
        title: '社区老年文娱社交',
        desc: '付费预约制：选场次报名，名额有限；近郊出游须签署出行须知协议',
        groups: ['activity'],
      },
      {
        key: 'c5-festival',
        title: '节日关怀定制服务',
        desc: '节日上门定制服务，完成后影像资料反馈异地子女',
        groups: ['festival', 'ltci'],
      },
      {
        key: 'c5-digital',
        title: '老年数字教学',
        desc: '一对一上门教学，帮助老人跨越数字鸿沟',
        groups: ['digital'],
      },
    ],
    tabs: [
      { key: 't5-activity', title: '社区文娱社交', sectionKeys: ['c5-activity'] },
      { key: 't5-festival', title: '节日关怀', sectionKeys: ['c5-festival'] },
      { key: 't5-digital', title: '老年数字教学', sectionKeys: ['c5-digital'] },
    ],
  },
  4: {
    sections: [
      {
        key: 'c6-agency',
        title: '生态居间业务',
        desc: '仅展示介绍，点击提交咨询预约，客服对接合作机构',
        consults: ['consult-legal', 'consult-insurance', 'consult-travel', 'consult-afterlife'],
      },
      {
        key: 'c6-future',
        title: '远期储备业务',
        desc: '预约咨询登记，暂不直接支付',
        consults: ['consult-training', 'consult-station', 'consult-finance'],
      },
      {
        key: 'c6-housekeeping',
        title: '家政服务',
        desc: '上门保洁·整理·衣物清洗·老人卧室清洁',
      },
      {
        key: 'c6-cooking',
        title: '上门烹饪',
        desc: '厨师上门烹饪，食材规格可选，支持口味偏好定制',
      },
    ],
    tabs: [
      { key: 't6-agency', title: '居间对接服务', sectionKeys: ['c6-agency'] },
      { key: 't6-future', title: '远期储备咨询', sectionKeys: ['c6-future'] },
      { key: 't6-housekeeping', title: '家政服务', sectionKeys: ['c6-housekeeping'] },
      { key: 't6-cooking', title: '上门烹饪', sectionKeys: ['c6-cooking'] },
    ],
  },
}
