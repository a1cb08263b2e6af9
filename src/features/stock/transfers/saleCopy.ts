import type { SavedLine } from '@/domain/lines/rules/savedLines'
import { GOODS_TRADE_TYPE } from '@/domain/lines/rules/types'

/** What the sale editor is given, to sell these goods from the warehouse that holds them. */
export const saleCopyOf = (depotId: number | undefined, lines: readonly SavedLine[]) => ({
  copyOrder: {
    order: { depotId, orderFrom: 'storeTransferEdit' },
    goodsGroup: lines.map((line) => ({
      ...line,
      type: GOODS_TRADE_TYPE.WHOLESALE,
      isGift: 0,
      goodsRemark: '',
      outNumber: 0,
      outUnitNumber: 0,
    })),
  },
})
