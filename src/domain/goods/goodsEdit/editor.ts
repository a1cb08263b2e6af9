import type { StepLog } from '@/foundation/core/log'
import type { GoodsDraft } from '../rules/draft/goodsDraft'
import type { PriceKind } from '../rules/unitPrices'
import type { CustomAttribute } from '../types'

/** What all parts of the editor share. It is reactive, and they change `draft` in place. */
export interface GoodsEditor {
  draft: GoodsDraft
  /** The goods item as the back end holds it. Absent for a new one, and for a copy. */
  stored?: GoodsDraft
  isCopyAdd: boolean
  /** The share sheet or the shop's editor has been open, and may have listed or published the goods. */
  wasShared?: boolean
  /** The brand was set in this editor, and did not come with the goods. */
  hasOwnBrand?: boolean
  /** The client categories that have prices of their own. Absent until they could be read. */
  clientItems?: { id: number; name: string }[]
  attrList: CustomAttribute[]
  /** Whether a price typed for one unit is converted to the others, once the user has chosen. */
  isAutoGetPrice?: boolean
  /** Until then these are not: their units had prices of their own when the goods was opened. */
  unevenPrices: () => ReadonlySet<PriceKind>
  logStep: StepLog
}
