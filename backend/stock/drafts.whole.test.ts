/*
 * Checks that a copied transfer and an assembly order open with all their quantities after every
 * SKU was taken off sale. The orders are fetched while the goods are still on sale, so only the
 * opening step meets stopped goods. The expected sums rest on the shop's sample drafts.
 */
import { expect, it } from 'vitest'
import { getAssemblyOrder } from '@/features/stock/assembly/api'
import { openAssembly } from '@/features/stock/assembly/assemblyEdit/opening'
import { getTransfer } from '@/features/stock/transfers/api'
import { openTransfer } from '@/features/stock/transfers/transferEdit/opening'
import { connectShop } from '../connectShop'

it('keeps goods that were stopped since, also where a line names them by their number alone', async () => {
  const db = connectShop()
  const draftOf = (kind: string) =>
    db.value<string>('SELECT ordersSn FROM documents WHERE kind = ? AND state = 1', kind) ?? ''
  const transfer = await getTransfer(draftOf('transfer'))
  const assembly = await getAssemblyOrder(draftOf('assembly'))
  db.run('UPDATE skus SET isOnSale = 0')

  // An id of 0 points to no goods, which leaves the number to find them by. The field is goodId
  // here but goodsId in the assembly lines.
  const goodsGroup = transfer.goodsGroup.map((line) => ({ ...line, goodId: 0 }))
  const { store } = await openTransfer({ copyOrder: { order: transfer.order, goodsGroup } })
  expect(store.sums).toMatchObject({ lineCount: 3, totalQuantity: 60 })

  const lines = assembly.goodsGroup.map((line) => ({ ...line, goodsId: 0 }))
  const { kit, component } = await openAssembly({ ...assembly, goodsGroup: lines })
  const quantities = [kit, component].map((side) => side.store.sums.totalQuantity)
  expect(quantities).toEqual([10, 20])
})
