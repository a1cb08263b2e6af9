/*
 * Imports one goods of the sample order for a supplier with a standing discount, and checks how
 * the price is split in the saved draft.
 */
import { expect, it } from 'vitest'
import { ScanImportGoodsStatus } from '@/foundation/core/constants/scanImport'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../books/seed/fixed'
import { readDocument } from '../../books/documents'
import { OTHER_COMPANY } from '../../suppliers/chain'
import { SUPPLIERS } from '../../suppliers/seed'
import { testShop } from '../../testShop'
import { SAMPLE_ORDER } from './upstream'

it('keeps what is charged apart from the discount that its supplier always gives', async () => {
  const { db, asOwner } = testShop()
  // The sample order sells chips under the shop's own number, so the same number serves as the
  // sold goods and as the goods to link.
  const { goodsSn } = GOODS.chips
  const { object } = await asOwner<Envelope<{ purchaseSn: string }>>(
    '/admin/import/importGoodsByScanCode.ac',
    {
      sourceCid: OTHER_COMPANY.cid,
      ordersSn: SAMPLE_ORDER.ordersSn,
      bindSupplierId: SUPPLIERS.discounting.id,
      storehouseId: STOREHOUSES.main.id,
      importGoods: [
        { goodsSn, relationGoodsSn: goodsSn, importType: ScanImportGoodsStatus.association.val },
      ],
    },
  )
  // Another purchase at 4.21 less 5% is charged 4.00 again.
  const line = { price: 4.21, discount: 95, truePrice: 4, trueAmount: 80 }
  // The order charges 20 at 4.00, hence 80. The price before discount is worked back: 4 / 0.95 is
  // 4.21 when rounded. One expected line also means that the order's other goods stay out.
  expect(readDocument(db, object?.purchaseSn ?? '').lines).toMatchObject([line])
})
