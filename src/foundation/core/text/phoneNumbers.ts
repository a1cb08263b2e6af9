/**
 * A number that this user may not see. It arrives masked, and can be shown, but neither called,
 * written to, filled in nor saved.
 */
export interface HiddenNumber {
  /** Empty where there is none: that is hidden, too. */
  masked: string
}

/** Somebody's phone number, as far as this user may know it. Only one that is a text can be used. */
export type PhoneNumber = string | HiddenNumber

export const isHidden = (number?: PhoneNumber): number is HiddenNumber => typeof number === 'object'

/** A number as it arrives. Where the reply does not say whether it is hidden, its mask does. */
export function phoneNumber(text: string, isMasked?: boolean | null): PhoneNumber
export function phoneNumber(
  text?: string | null,
  isMasked?: boolean | null,
): PhoneNumber | undefined
export function phoneNumber(text?: string | null, isMasked?: boolean | null) {
  if (isMasked ?? text?.includes('*')) return { masked: text ?? '' }
  return text ?? undefined
}

/** For whatever more than shows it: forms, messages and saves. One that is hidden is unknown to them. */
export const usableNumber = (number?: PhoneNumber) => (isHidden(number) ? undefined : number)

/** The first that there is, as it may be seen. */
export const shownNumber = (...numbers: (PhoneNumber | undefined)[]) =>
  numbers.map((number) => (isHidden(number) ? number.masked : number)).find(Boolean) ?? ''
