/** The texts of the text messages. The sender fills in "{code}" and "{reason}". */
export interface SmsTemplateSet {
  login: string
  reviewPass: string
  reviewReject: string
}

export interface SmsLogEntry {
  id: number
  /** The number, masked. */
  phone: string
  status: string
  scene: string
  createdAt?: string
  upstreamCode?: string
  errorSummary?: string
  upstreamMessage?: string
}
