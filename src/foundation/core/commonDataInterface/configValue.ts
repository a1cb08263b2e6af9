/** The back end keeps every setting as text: a text as it stands, anything else as JSON. */
export function encodeConfigValue(value: unknown): string {
  return typeof value === 'string' ? value : JSON.stringify(value)
}

/** A text that would not come back the same as a number ("1.50", a long account) stays a text. */
export function decodeConfigValue(text: string): unknown {
  try {
    const value: unknown = JSON.parse(text)
    return typeof value === 'number' && String(value) !== text ? text : (value ?? undefined)
  } catch {
    return text
  }
}

/** A switch is on as 1 or true. Off comes as 0, as 2 or not at all. */
export const isSwitchedOn = (value: unknown) => ['1', 'true'].includes(String(value))
