/*
 * Works on the amount as a string of whole cents, read from the lowest digit up, so that a digit's
 * position is also the index of its unit in `UNITS`. `spell` puts each piece in front of the text
 * so far.
 */
import { Big, type Numeric, parseBig } from './exact'

const DIGITS = '零壹贰叁肆伍陆柒捌玖'
const UNITS = '分角元拾佰仟万拾佰仟亿拾佰仟兆'
const YUAN = 2
/**
 * Positions of 万, 亿 and 兆 in `UNITS`; this must change along with that string.
 */
const GROUP_ENDS = [6, 10, 14]

/** An amount in the capital numerals of receipts and cheques: 500 is "伍佰元整". */
export function numberToChinese(amount: Numeric): string {
  const exact = parseBig(amount)
  if (!exact) return ''
  const cents = exact.abs().times(100).round(0, Big.roundHalfUp).toFixed()
  if (cents === '0') return '零元整'
  // 15 digits of cents have a unit each, so 9999999999999.99 is the largest amount that gets a
  // text.
  if (cents.length > UNITS.length) return ''
  const sign = exact.lt(0) ? '负' : ''
  return sign + spell([...cents].reverse().map(Number)) + (cents.endsWith('00') ? '整' : '')
}

/** The digits come lowest first. */
function spell(digits: number[]): string {
  let text = ''
  digits.forEach((digit, position) => {
    const unit = UNITS.charAt(position)
    if (digit) {
      text = DIGITS.charAt(digit) + unit + text
      return
    }
    const endsGroup = GROUP_ENDS.includes(position)
    // A zero here still names its group if one of the group's four digits is set: 100000 gives
    // 壹拾万元整, but 100000000 gives 壹亿元整, without 万.
    const keepsUnit =
      position === YUAN || (endsGroup && digits.slice(position, position + 4).some(Boolean))
    // A run of zeros gives one 零, at its lowest zero, and none when nothing but zeros follows:
    // 1005 gives 壹仟零伍元整.
    text = (keepsUnit ? unit : '') + (digits[position - 1] ? '零' : '') + text
  })
  return text
}
