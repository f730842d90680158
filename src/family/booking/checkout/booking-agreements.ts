/** What families accept with an order. */
export interface BookingAgreements {
  /** The version of the home-care service agreement. */
  agreementVersion?: string
  /** The version of the consent to medical care. */
  medicalAgreementVersion?: string
  serviceContent?: string
  medicalContent?: string
  /** The contract of housekeeping, which has a form of its own. */
  housekeepingAgreementVersion?: string
  housekeepingContent?: string
  /** The site's filing. */
  icp?: string
  /** The travel notice of outings. */
  travelAgreementText?: string
}

export const NO_TEXT_YET = '协议文案加载中…'

export type AgreementKind = 'service' | 'medical'

/** One of the two texts, also while they are on their way. */
export const agreementOf = (kind: AgreementKind, agreements: BookingAgreements = {}) =>
  kind === 'service'
    ? {
        title: '居家养老服务电子协议',
        version: agreements.agreementVersion ?? '1.2',
        content: agreements.serviceContent?.trim(),
      }
    : {
        title: '医疗护理专项知情同意书',
        version: agreements.medicalAgreementVersion ?? '1.0',
        content: agreements.medicalContent?.trim(),
      }
