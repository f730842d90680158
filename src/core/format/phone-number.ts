/** A mainland mobile number, with nothing around it. */
export const isMobile = (phone: string) => /^1\d{10}$/.test(phone)

/** The six digits of an SMS code, whatever was typed or pasted between them. */
export const codeDigits = (text: string) => text.replace(/\D/g, '').slice(0, 6)
