/** A mainland mobile number, with nothing around it. */
export const isMobile = (phone: string) => /^1\d{10}$/.test(phone)

const bare = (text: string) => text.normalize('NFKC').replace(/^\s*\+86|[\s-]/g, '')

/** A number as address books hand it over: of "+86 138 0013 8000" the eleven digits stay. */
export const bareMobile = (text: string) => bare(text).slice(0, 11)

/** Where other texts may stand as well, as in a search: a mobile number becomes bare, anything else stays. */
export const plainPhone = (text: string) => (isMobile(bare(text)) ? bare(text) : text.trim())

/** The six digits of an SMS code, whatever was typed or pasted between them. */
export const codeDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '').slice(0, 6)

/** "13800000001" becomes "138****0001"; what is no mobile number stays as it is. */
export const maskPhone = (text?: string | null): string =>
  (text ?? '').trim().replace(/^(1\d{2})\d{4}(\d{4})$/, '$1****$2')
