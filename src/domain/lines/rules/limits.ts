import { product, roundHalfUp } from '@/foundation/core/numbers/exact'
import { GOODS_MAX_NUMBER, type LinePolicy } from './policy'
import type { OrderLine, Refusal } from './types'

const { NINTH, PRICE, AMOUNT } = GOODS_MAX_NUMBER

const messagesOf = ({ texts }: LinePolicy) => ({
  quantitys: `数量不可大于${NINTH}`,
  prices: `${texts.price}不可大于${PRICE}`,
  truePrices: `折后价不可大于${PRICE}`,
  trueAmounts: `折后金额不可大于${AMOUNT}`,
})
type Limit = keyof ReturnType<typeof messagesOf>

/** Row numbers, from 1, by the first limit that each row passes. */
type LimitReport = Record<Limit, number[]>

function passedLimit(line: OrderLine, policy: LinePolicy): Limit | undefined {
  if (line.quantity > NINTH) return 'quantitys'
  if (line.price > PRICE) return 'prices'
  if (line.truePrice > PRICE) return 'truePrices'
  const amount = roundHalfUp(product(line.truePrice, line.quantity), policy.pricePrecision)
  return amount > AMOUNT ? 'trueAmounts' : undefined
}

export function checkLimits(line: OrderLine, policy: LinePolicy): Refusal | undefined {
  const limit = passedLimit(line, policy)
  return limit && { message: messagesOf(policy)[limit] }
}

/** Saved, copied and restored lines were never typed, so a save looks at all of them again. */
export function checkGoodsQuantityLimit(
  lines: readonly OrderLine[],
  policy: LinePolicy,
): LimitReport {
  const report: LimitReport = { quantitys: [], prices: [], truePrices: [], trueAmounts: [] }
  for (const [index, line] of lines.entries()) {
    const limit = passedLimit(line, policy)
    if (limit) report[limit].push(index + 1)
  }
  return report
}

/** One sentence for each limit that rows pass; empty when all is well. */
export function describeLimitReport(report: LimitReport, policy: LinePolicy): string {
  const limits: Limit[] = ['quantitys', 'prices', 'truePrices', 'trueAmounts']
  return limits
    .filter((limit) => report[limit].length > 0)
    .map((limit) => `第${report[limit].join('、')}行${messagesOf(policy)[limit]}`)
    .join('；')
}

export function overLimitRefusal({ limitNum }: LinePolicy): Refusal {
  return { message: `单据中的商品条数已超出${limitNum}条的限制！`, isToast: true }
}
