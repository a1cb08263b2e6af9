import { INTERNATIONALCODES, type InternationalCode } from '../constants/internationalCodes'
import { getObject } from '../collections/collections'

const MAINLAND_PREFIX = '0086'

/** The code shown for a stored prefix: "00852" gives "+852". */
export function dealAreaCode(prefix: string | null | undefined, noCodeText = ''): string {
  const val = prefix === MAINLAND_PREFIX ? '' : prefix
  return getObject(INTERNATIONALCODES, 'val', val)?.code ?? noCodeText
}

/** The regions whose prefix, name or code holds the text. */
export function getSearchInternationalCodes(search?: string | null): InternationalCode[] {
  return INTERNATIONALCODES.filter(({ val, text, code }) =>
    [val, text, code].some((field) => field.includes(search ?? '')),
  )
}

/** A number is stored with its calling prefix in front; a mainland one without. */
export function splitCellphone(cellphone = '') {
  const whole = cellphone.replace(/^\+/, '00').replace(/^0086/, '')
  const prefix = INTERNATIONALCODES.find(({ val }) => val && whole.startsWith(val))?.val ?? ''
  return { prefix, number: whole.slice(prefix.length) }
}
