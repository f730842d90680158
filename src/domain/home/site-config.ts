import type { HomeBlocksConfig } from './blocks/home-block'

/** The public settings that the apps follow without a new release. Every field may be missing. */
export interface SiteConfig {
  /** Another version means that something changed. */
  version?: string | number
  /**
   * The composition of the home pages. Older documents hold the blocks of the family home
   * themselves.
   */
  homeBlocks?: Partial<HomeBlocksConfig> | Record<string, unknown>
  socialLogin?: { wechat?: boolean; alipay?: boolean; apple?: boolean; qq?: boolean }
  filing?: { show?: boolean; text?: string }
  /** The city whose content stands in where the platform does not serve yet. */
  hqCity?: { id?: number; name?: string }
  platformInfo?: PlatformInfo
}

/** The company that runs the platform, where the backend names none. */
export const COMPANY_NAME = process.env.EXPO_PUBLIC_COMPANY_NAME || '晴禾乐居养老服务有限公司'

/** Who runs the platform. An empty text counts as none. */
interface PlatformInfo {
  slogan?: string
  versionText?: string
  intro?: string
  /** Stands in for a missing `intro`. */
  aboutText?: string
  agreementText?: string
  filingText?: string
  companyName?: string
  copyrightYears?: string
  /** The unified social credit code. */
  creditCode?: string
  icpNo?: string
  policeNo?: string
  algorithmNo?: string
  rateUrl?: string
  feedbackUrl?: string
  feedbackText?: string
  siteUrl?: string
  /** The hotline that stands in when no support phone is configured. */
  supervisePhone?: string
}
