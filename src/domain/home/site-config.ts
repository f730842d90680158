import type { HomeBlocksConfig } from './blocks/home-block'

/** The public settings that the apps follow without a new release. Every field may be missing. */
export interface SiteConfig {
  /** Another one means that something changed. */
  version?: string | number
  /** Older documents hold the blocks of the family home themselves. */
  homeBlocks?: Partial<HomeBlocksConfig> | Record<string, unknown>
  socialLogin?: { wechat?: boolean; alipay?: boolean; apple?: boolean; qq?: boolean }
  filing?: { show?: boolean; text?: string }
  /** Whose content stands in where the platform does not serve yet. */
  hqCity?: { id?: number; name?: string }
  platformInfo?: PlatformInfo
}

/** An empty text counts as none. */
interface PlatformInfo {
  slogan?: string
  versionText?: string
  intro?: string
  /** In place of a missing `intro`. */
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
  /** The hotline when no support phone is configured. */
  supervisePhone?: string
}
