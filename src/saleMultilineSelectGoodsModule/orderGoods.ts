import { showAlert, showConfirm } from '@/platform'
import type { GoodsContext } from './goodsDetails'
import type { LineStore } from './rules/lineStore'

/** The document that goods are picked or scanned into. */
export interface OrderGoods {
  store: LineStore
  context: () => GoodsContext
  /** The editor's loading of the client's prices, which ends in `store.setClient`. */
  clientPrices?: { hasFailed: () => boolean; reload: () => unknown }
}

async function showCheckPricesDonePopup({ clientPrices }: OrderGoods): Promise<void> {
  if (!clientPrices?.hasFailed()) {
    const message = '商品价格信息未加载完成，继续选择商品可能导致价格错误，请稍等几秒再选择！'
    return showAlert(message, { button: '好的' })
  }
  const question = '商品价格信息未加载成功，继续选择商品可能导致价格错误，是否重新加载？'
  if (await showConfirm(question, { buttons: ['返回', '重新加载'] })) await clientPrices.reload()
}

const isPriced = ({ store, context }: OrderGoods) => store.client.clientId === context().clientId

/** Goods picked before the client's prices are there would keep the wrong ones. The user is told. */
export function checkPricesDone(order: OrderGoods): boolean {
  if (!isPriced(order)) void showCheckPricesDonePopup(order)
  return isPriced(order)
}

/** For a scanned code, which should not be lost: it goes on if the prices arrive meanwhile. */
export async function waitForPrices(order: OrderGoods): Promise<boolean> {
  if (!isPriced(order)) await showCheckPricesDonePopup(order)
  return isPriced(order)
}

/** Asks again when the document got another client or warehouse while the answer was on its way. */
export async function askFor<Reply>(
  order: OrderGoods,
  ask: (context: GoodsContext) => Promise<Reply>,
): Promise<Reply> {
  const asked = { ...order.context() }
  const reply = await ask(asked)
  const { clientId, storehouseId } = order.context()
  const stillHolds = clientId === asked.clientId && storehouseId === asked.storehouseId
  return stillHolds ? reply : askFor(order, ask)
}
