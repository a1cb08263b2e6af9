/*
 * Gives a list of clients the same category or the same visibility in the shop. Both endpoints
 * work out the one change and hand it to `updateAll`.
 */
import { readClient } from '../books/clients'
import { endpoint, type Call } from '../frame/area'
import { ok, refuse } from '../frame/replies'

function updateAll(
  { db, input }: Call,
  change: { clientItem: number } | { viewShopState: boolean },
) {
  const ids = input.list('clientIdList').map(Number)
  if (ids.length === 0) refuse('请选择客户再进行操作！')
  // Clients are written one by one, so an unknown id is met only after those before it were
  // changed.
  for (const id of ids) db.update('clients', readClient(db, id).id, change)
  return ok()
}

export const batchEndpoints = [
  endpoint('/admin/inner/client/batchUpdateClientItem.ac', 'editClientItemType', (call) => {
    const sql = 'SELECT id FROM clientItems WHERE id = ?'
    // Looked up before the loop, so a deleted category is refused before a client is touched.
    const clientItem = call.db.value<number>(sql, call.input.requiredNumber('clientItemId'))
    return updateAll(call, { clientItem: clientItem ?? refuse('该客户分类已被删除') })
  }),

  endpoint('/admin/inner/client/batchUpdateClientShopVisible.ac', 'clientEdit', (call) =>
    updateAll(call, { viewShopState: call.input.requiredNumber('viewShopState') === 1 }),
  ),
]
