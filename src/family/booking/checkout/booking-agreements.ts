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
  travelAgreementVersion?: string
  travelAgreementText?: string
}

const VERSIONS = {
  service: 'agreementVersion',
  medical: 'medicalAgreementVersion',
  travel: 'travelAgreementVersion',
  housekeeping: 'housekeepingAgreementVersion',
} as const satisfies Record<string, keyof BookingAgreements>

export type ContractKind = keyof typeof VERSIONS

/** The version of each contract that the family was shown: no other is signed with its order. */
export type ShownAgreements = { [Kind in ContractKind]?: string }

export const shownOf = (agreements: BookingAgreements, kinds: ContractKind[]): ShownAgreements =>
  Object.fromEntries(kinds.map((kind) => [kind, agreements[VERSIONS[kind]]]))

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
