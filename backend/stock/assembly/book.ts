/*
 * Turns an assembly order into one document of kind assembly, new or in place of a draft, whose
 * lines show by their direction what enters stock and what leaves it. The kit has to stay first:
 * index.ts finds it as the line with showOrder 0 and reads the order's type from its direction.
 */
import { ASSEMBLY_TYPE, type AssemblyType } from '@/features/stock/assembly/types'
import { multiply } from '../../books/amounts'
import { bookDocument, replaceDocument } from '../../books/documents'
import { type Actor, DIRECTION, type DocumentRow, type NewDocument, STATE } from '../../books/types'
import type { Database } from '../../frame/database'

export interface CostedGoods {
  goodsId: number
  /** In main units. */
  unitQuantity: number
  /**
   * Per main unit, like the quantity it is multiplied by.
   */
  unitCost: number
}

interface NewAssembly extends Pick<NewDocument, 'storehouseId' | 'businessTime' | 'remark'> {
  ordersType: AssemblyType
  kit: CostedGoods
  components: CostedGoods[]
  isDraft?: boolean
}

/** The kit is the first line. What leaves goes at its average, what comes in at the order's cost. */
export function bookAssembly(db: Database, sent: NewAssembly, actor: Actor, draft?: DocumentRow) {
  const { ordersType, kit, components, isDraft, ...header } = sent
  const kitComesIn = ordersType === ASSEMBLY_TYPE.assemble
  // When assembling, the kit (true === true) comes in and the components (false === true) go out.
  // Taking apart turns both round.
  const lines = [kit, ...components].map(({ unitCost, ...line }, index) => ({
    ...line,
    price: unitCost,
    truePrice: unitCost,
    trueAmount: multiply(unitCost, line.unitQuantity, 2),
    direction: (index === 0) === kitComesIn ? DIRECTION.in : DIRECTION.out,
  }))
  const state = isDraft ? STATE.draft : STATE.booked
  const document: NewDocument = { ...header, kind: 'assembly', state, lines }
  if (draft) replaceDocument(db, draft, document, actor)
  // A replaced draft keeps its id.
  return draft?.id ?? bookDocument(db, document, actor)
}
