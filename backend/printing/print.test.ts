import { expect, test } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { PrintTemplate } from '@/domain/printing/types'
import { fixedOrderSn } from '../sales/seed/fixedSales'
import { testShop } from '../testShop'

const { db, asOwner, asSalesperson } = testShop()

const SAVE = '/admin/system/printTemplate/printTemplateMobileSaveOrUpdate.ac'

test('a template keeps what a save does not send, and refuses an outdated save', async () => {
  const save = (template: object) =>
    asOwner<Envelope<PrintTemplate>>(SAVE, { orderType: 21, ...template })
  const { optimisticLockVersion } = (await save({ headerText: '欢迎', param: '{}' })).object

  expect((await save({ optimisticLockVersion, footerText: '再见' })).object).toMatchObject({
    headerText: '欢迎',
    footerText: '再见',
    param: '{}',
  })
  expect((await save({ optimisticLockVersion })).statusCode).toBe(1404)
  expect((await save({})).statusCode).toBe(1404)
})

test.each([
  [SAVE, { orderType: 2 }],
  ['/cloudprint/printer/zel/operatePrinter.ac', { action: 'remove', deviceId: '1234' }],
  [
    '/cloudprint/order/zel/v2/getPrinterCommand.ac',
    { orderType: 1, orderSn: fixedOrderSn(db, 'returned') },
  ],
])('%s asks for its right', async (path, sent) => {
  expect((await asSalesperson(path, sent)).content).toContain('权限不足')
})
