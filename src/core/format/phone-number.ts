/** Whether a text is a mainland mobile number, with nothing around it. */
export const isMobile = (phone: string) => /^1\d{10}$/.test(phone)

const bare = (text: string) => text.normalize('NFKC').replace(/^\s*\+86|[\s-]/g, '')

/** Reads a number as address books hand it over: of "+86 138 0013 8000" the eleven digits stay. */
export const bareMobile = (text: string) => bare(text).slice(0, 11)

/** Makes a mobile number bare where other texts may stand as well, as in a search: they stay. */
export const plainPhone = (text: string) => (isMobile(bare(text)) ? bare(text) : text.trim())

/** Reads the six digits of an SMS code, whatever was typed or pasted between them. */
export const codeDigits = (text: string) => text.normalize('NFKC').replace(/\D/g, '').slice(0, 6)

/** Masks "13800000001" as "138****0001"; what is no mobile number stays as it is. */
export const maskPhone = (text?: string | null): string =>
  (text ?? '').trim().replace(/^(1\d{2})\d{4}(\d{4})$/, '$1****$2')
