import type { GoodsContext } from './goodsDetails'
import type { LineStore } from './store/lineStore'

/** The document that goods are picked or scanned into. */
export interface LineDocument {
  store: LineStore
  context: () => GoodsContext
  /** Tells whether the document keeps a scanned code for later, as it takes no goods just now. */
  holdsBack?: (code: string) => boolean
}

/** Asks again when the document got another client or warehouse while the answer was on its way. */
export async function askFor<Reply>(
  order: LineDocument,
  ask: (context: GoodsContext) => Promise<Reply>,
): Promise<Reply> {
  const asked = { ...order.context() }
  const reply = await ask(asked)
  const { clientId, storehouseId } = order.context()
  const stillHolds = clientId === asked.clientId && storehouseId === asked.storehouseId
  return stillHolds ? reply : askFor(order, ask)
}
