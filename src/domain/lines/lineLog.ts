import { onScopeDispose } from 'vue'
import type { GoodsContext, LineHost } from './goodsDetails'
import { isPicked } from './rules/lines'
import type { Figure, GoodsEntry, OrderLine } from './rules/types'

export type LineStep = Figure | `${Figure | 'quantity'}Focus` | 'quantity' | 'gift' | 'priceArea'

/** Support searches the step log for these texts. */
const HINTS = {
  single: {
    opened: '回显弹窗数据广播,getSingleGoodsInfoBroadcast',
    closed: '关闭商品信息选择弹框',
    quantity: '单品弹窗加减数量',
    quantityFocus: '非多单位时，数量聚焦的回调',
    gift: '标记赠品',
    priceArea: '打开价格编辑框',
    priceFocus: '销售价输入框聚焦',
    discountFocus: '折扣输入框聚焦',
    truePriceFocus: '折后价输入框聚焦',
    trueAmountFocus: '折后金额输入框聚焦',
    price: '销售价输入框失焦',
    discount: '折扣输入框失焦',
    truePrice: '折后价输入框失焦',
    trueAmount: '折后金额输入框失焦',
  },
  spec: {
    opened: '多规格回显弹窗数据',
    closed: '关闭多规格弹窗 closeSpecModal',
    quantity: '点击加减多单位单品的数量',
    quantityFocus: '多规格非多单位数量聚焦的回调',
    gift: '多规格弹窗 - 标记赠品',
    priceArea: '多规格弹窗 - 打开价格编辑框',
    priceFocus: '多规格弹窗 - 销售价输入框聚焦后的事件函数',
    discountFocus: '多规格弹窗 - 折扣输入框聚焦后的事件函数',
    truePriceFocus: '多规格弹窗 - 折后价输入框聚焦后的事件函数',
    trueAmountFocus: '多规格弹窗 - 折后金额输入框聚焦后的事件函数',
    price: '多规格弹窗，销售价输入框失焦后的事件函数',
    discount: '多规格弹窗，折扣输入框失焦的事件函数',
    truePrice: '多规格弹窗，折后价输入框失焦后的事件函数',
    trueAmount: '多规格弹窗，折后金额输入框失焦后的事件函数',
  },
}

/** A record of the log travels in an address, which has little room. */
const MOST_LINES = 40

/** The picked lines of these goods in short: "【SP00003 2箱 42.75】". */
export function linesText(entries: readonly GoodsEntry[]): string {
  const picked = entries.flatMap((entry) => entry.unitList.filter(isPicked))
  return picked
    .slice(-MOST_LINES)
    .map((line) => `【${line.goodsSn} ${line.quantity}${line.unitName} ${line.truePrice}】`)
    .join('')
}

export function logLine({ logStep }: GoodsContext, hint: string, line: OrderLine): void {
  const { goodsSn, unitName, quantity, price, discount, truePrice, isGift } = line
  logStep?.(hint, { goodsSn, unitName, quantity, price, discount, truePrice, isGift })
}

/** A document as the line editors of one window get it. */
export interface EditorHost extends LineHost {
  /** Hears each step of the user that was not refused, with the line as it now is. */
  onStep?: (step: LineStep, line: OrderLine) => void
}

/** Logs the lines with which the calling window opens and closes, and each step in between. */
export function useLoggedHost(
  { store, context }: LineHost,
  window: keyof typeof HINTS,
  isShown: (entry: GoodsEntry) => boolean,
): EditorHost {
  const hints = HINTS[window]
  const logLines = (hint: string) =>
    context.logStep?.(hint, { message: linesText(store.entries.filter(isShown)) })

  logLines(hints.opened)
  const { revision } = store
  onScopeDispose(() => {
    logLines(hints.closed)
    if (window !== 'spec') return
    context.logStep?.('多规格弹窗关闭specModalhidden', {})
    if (store.revision !== revision)
      context.logStep?.('多规格弹窗关闭specModalhidden,数据有变动', {})
  })
  return { store, context, onStep: (step, line) => logLine(context, hints[step], line) }
}
