/*
 * Words the parts of an order's picture that depend on its data: what was taken off, what the
 * client owes or has left, and the codes at the end. The three functions work apart from each
 * other and change nothing they are given. Two of them return undefined where the picture has
 * nothing to say, while the promotions always give a text.
 */
import { lbAmount } from '@/foundation/core/numbers/money'
import { toNumber } from '@/foundation/core/numbers/exact'
import { ORDER_CODE } from '@/domain/printing/layout/qrCodes'
import type { QrCodeSetting } from '@/domain/printing/types'
import type { PrintedOrderReply } from '../../print/printableOrder'
import { PROMOTION_TYPE, type SaleOrder } from '../../types'

type Promoted = Partial<
  Pick<
    SaleOrder,
    'promotionTypeArr' | 'promotionDiscount' | 'promotionAmount' | 'couponPromotionAmount'
  >
>

/** What was taken off the order, and why. */
export function promotionText(order: Promoted): string {
  // Each text is a function, so an amount is formatted only when its type occurs in the order.
  const texts: Record<number, () => string> = {
    [PROMOTION_TYPE.pointDiscount]: () => `${order.promotionDiscount ?? 0}% (积分折扣)`,
    [PROMOTION_TYPE.pointCash]: () => `${lbAmount(order.promotionAmount) || 0} (积分抵现)`,
    [PROMOTION_TYPE.coupon]: () => `${lbAmount(order.couponPromotionAmount) || 0} (优惠券)`,
  }
  // The texts follow the order of `promotionTypeArr`. A type without an entry yields an empty
  // array, which flatMap drops, so [7] ends as '无'.
  const given = (order.promotionTypeArr ?? []).flatMap((type) => texts[type]?.() ?? [])
  return given.join('，') || '无'
}

const BALANCES = {
  lastDebt: '上次',
  accumulateDebt: '累计',
  totalDebt: '总',
}

/** The client's account before the order or today. Nothing for an anonymous client. */
export function balanceOrDebtText(
  key: keyof typeof BALANCES,
  { order, extraData }: Partial<PrintedOrderReply>,
): { text: string; val: number; zeroText: string } | undefined {
  if (!order || !extraData) return undefined
  // Only 'lastDebt' reads the balance from before the order. The other two keys share
  // `extraData.banlance` and differ in their label alone.
  const balance = toNumber(key === 'lastDebt' ? order.beforeBalance : extraData.banlance)
  const zeroText = BALANCES[key]
  // Above 0 the client owes. So 12.5 gives '上次欠款：' with 12.5, and -3 gives '上次余额：' with 3. A
  // balance of 0 counts as '余额'.
  return {
    text: `${zeroText}${balance > 0 ? '欠款' : '余额'}：`,
    val: Math.abs(balance),
    zeroText,
  }
}

export interface CodeList {
  isColumn: 0 | 1
  slogan: string
  codeList: { qrcodeText: string; description: string }[]
  orderEnable: 0 | 1
}

/** The user's codes for the end of the picture, each once. */
export function codeListOf(
  setting: QrCodeSetting | undefined,
  orderURL?: string | null,
): CodeList | undefined {
  if (!setting?.enable) return undefined
  const { text, qrCodedescrip, slogan, isColumn } = setting
  // Texts and descriptions belong together by place, so they are paired before anything is
  // filtered out. Filtering first would shift the descriptions onto other codes.
  const codes = text.map((qrcodeText, place) => ({
    qrcodeText,
    description: qrCodedescrip[place] ?? '',
  }))
  // The first of equal texts stays and empty ones go. Equality is judged on the text as it was
  // set, before the order's URL replaces the marker.
  const codeList = codes
    .filter(({ qrcodeText }, place) => qrcodeText && text.indexOf(qrcodeText) === place)
    .map((code) =>
      code.qrcodeText === ORDER_CODE && orderURL ? { ...code, qrcodeText: orderURL } : code,
    )
  // Without any descriptions the list is empty, whatever texts there are. `orderEnable` looks for
  // the marker alone, so it is 1 also when no URL was passed.
  return {
    isColumn: isColumn ? 1 : 0,
    slogan,
    codeList: qrCodedescrip.length > 0 ? codeList : [],
    orderEnable: text.includes(ORDER_CODE) ? 1 : 0,
  }
}
