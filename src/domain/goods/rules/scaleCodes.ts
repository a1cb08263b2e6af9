import { setting } from '@/domain/company/settings'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { hasCheckDigit } from '@/foundation/core/codes/barcodes'
import {
  type Big,
  cut,
  type Numeric,
  quotient,
  roundHalfUp,
  toBig,
} from '@/foundation/core/numbers/exact'

const companyScale = () => setting('electronicWeigher')

/** An ordinary EAN-13 passes too: only the look-up of the goods code inside tells them apart. */
export function isEectronicScaleCode(code: string, scale = companyScale()): boolean {
  return Number(scale.enable) === 1 && hasCheckDigit(code)
}

/** The goods code inside a scale code. It fills whatever the other digits leave. */
export function searchEectronicScaleCode(code: string, scale = companyScale()): string {
  const count = (letters: RegExp) => scale.bacodeType.match(letters)?.length ?? 0
  return code.slice(count(/F/g), -count(/[EN]/g) - 1)
}

/** Amount and weight stand just before the check digit, so they are found from the right. */
function readFigure(
  code: string,
  layout: string,
  letter: 'E' | 'N',
  places: Numeric,
): Big | undefined {
  const figures = layout.replace(/[^EN]/g, '')
  if (!figures.includes(letter)) return undefined
  const digits = code
    .slice(-figures.length - 1)
    .slice(figures.indexOf(letter), figures.lastIndexOf(letter) + 1)
  return quotient(digits, 10 ** cut(places, 0))
}

/** The amount that a scale code carries, with its weight or alone. */
export function getElectronicWeightCodeAmount(code: string, scale = companyScale()) {
  return readFigure(code, scale.bacodeType, 'E', scale.amountPrecision ?? 2)?.toNumber()
}

/** What was on the scale: the weight that the code carries, or else what its amount buys at this price. */
export function getElectronicWeight(code: string, price: Numeric, scale = companyScale()): Big {
  const weight = readFigure(code, scale.bacodeType, 'N', scale.weightPrecision ?? 3)
  return weight ?? quotient(getElectronicWeightCodeAmount(code, scale), price)
}

interface ScaleQuantity {
  /** 0 when the line is not to be added. */
  quantity: number
  /** Present with a quantity of 0: the caller tells the user. */
  message?: string
}

/**
 * The quantity that a scale code stands for, at the company's quantity precision: its weight, CUT;
 * or, in a layout without one, its amount divided by the scale's price, ROUNDED.
 */
export function getElectronicWeightCodeQuantity(
  code: string,
  price: Numeric,
  scale = companyScale(),
): ScaleQuantity {
  const layout = scale.bacodeType
  const weight = readFigure(code, layout, 'N', scale.weightPrecision ?? 3)
  const amount = readFigure(code, layout, 'E', scale.amountPrecision ?? 2)
  if (!weight && amount && toBig(price).lte(0)) {
    return { quantity: 0, message: '商品单价为0，无法按条码金额计算数量' }
  }
  const places = ServerConfig.quantityPrecision
  const quantity = weight ? cut(weight, places) : roundHalfUp(quotient(amount, price), places)
  if (quantity > 0) return { quantity }
  return { quantity: 0, message: '条码对应的数量为0，请检查电子秤条码格式和数量小数位设置' }
}
