type FieldValue = string | number | null | undefined

/**
 * What a number field holds after a keystroke: surplus places are dropped, and anything else that
 * is no number gives way to the last accepted value. "-", "." and "5." pass: the user is not done.
 */
export function validateInputNumberFn(
  typed: FieldValue,
  lastAccepted: FieldValue,
  precision = 2,
): string {
  const text = String(typed ?? '')
  const point = text.indexOf('.')
  const hasOnePoint = point >= 0 && point === text.lastIndexOf('.')
  const kept = hasOnePoint ? text.slice(0, point + 1 + precision) : text
  return /^-?\d*\.?\d*$/.test(kept) ? kept : String(lastAccepted ?? '')
}

/** As `validateInputNumberFn`, and kept within a range. An emptied field gives null. */
export function validateInputNumberFnPlus(
  typed: FieldValue,
  lastAccepted: FieldValue,
  precision = 2,
  min = -Infinity,
  max = Infinity,
): string | null {
  const value = parseFloat(String(typed))
  const bound = value < min ? min : value > max ? max : undefined
  return validateInputNumberFn(bound ?? typed, lastAccepted, precision) || null
}

/** In ASCII, what Chinese keyboards and pasted amounts bring along. */
export const halfWidth = (typed: string) => typed.replace(/。/g, '.').normalize('NFKC')

/** Only before exactly three digits a comma parts thousands, and never after a mere 0. */
export const withoutThousands = (typed: string) =>
  halfWidth(typed)
    .replace(/[\s¥]/g, '')
    .replace(/^(-?0),/, '$1.')
    .replace(/,(?=\d{3}(?!\d))/g, '')

/** The text in the form of a plain number, if it is one. Any other comma is the decimal point. */
export const plainDigits = (typed: string) => withoutThousands(typed).replace(/,/g, '.')
