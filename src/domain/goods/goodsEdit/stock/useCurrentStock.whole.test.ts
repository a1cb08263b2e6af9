/*
 * Checks that the stock shown for stored goods is the sum over the enabled warehouses alone.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { GOODS } from '../../../../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../../../../backend/books/seed/fixed'
import { readStock } from '../../../../../backend/books/stock'
import { connectShop } from '../../../../../backend/connectShop'
import { loadEditor } from '../loadEditor'
import { useCurrentStock } from './useCurrentStock'

it('counts the warehouses that a correction lists, and no other', async () => {
  const db = connectShop()
  const { id } = GOODS.chips
  const { main, backRoom } = STOREHOUSES
  // Leaves the back room as the only enabled warehouse.
  db.run('UPDATE storehouses SET status = 0 WHERE id != ?', backRoom.id)
  const editor = await loadEditor({ id })
  // The composable sets up watchers and computed values, which need a scope outside a component.
  const { stockText } = effectScope().run(() => useCurrentStock(editor))!
  const { number } = readStock(db, [id], backRoom.id)(id)
  // Without stock in the disabled warehouse, a total that wrongly included it would look the same.
  expect(readStock(db, [id], main.id)(id).number).toBeGreaterThan(0)
  await vi.waitFor(() => expect(stockText.value).toBe(`${number} 袋`))
})
