/**
 * A route parameter as text. A link brings a list when it names the parameter twice, another screen
 * may bring a number.
 */
export function linkText(value: unknown): string {
  const first: unknown = Array.isArray(value) ? value[0] : value
  return typeof first === 'string' || typeof first === 'number' ? String(first) : ''
}
