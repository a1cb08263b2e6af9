/*
 * Runs the import against a shop backend and checks which barcodes are exchanged when other goods
 * come to hold them. The paper is read first, then the database is changed behind its back, and
 * only then is the replacement asked for.
 */
import { expect, it } from 'vitest'
import { AppContext } from '@/foundation/core/appContext'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { connectShop } from '../../../../backend/connectShop'
import { getCompanyLists } from '../api'
import { RULED } from '../roads'
import { read } from '../rules/fixtures'
import type { ThirdPartyImport } from '../types'
import { useImportItems } from './useImportItems'

it('a barcode that the app gave is replaced once a colleague has it, and one of the paper is not', async () => {
  const db = connectShop()
  // The company has its codes given.
  AppContext.industryConfig = { ...AppContext.industryConfig, showGoodsSn: false }
  // The first row has no barcode and so gets one on reading; the second brings 6921 from the
  // paper.
  const ruledGoodsList = [read({ goodsName: '新茶' }), read({ goodsName: '陈茶', barCode: '6921' })]
  const paper = { ruledGoodsList, bindAttrs: [] } as unknown as ThirdPartyImport
  const { items, readPaper, replaceTakenBarCodes } = useImportItems(
    RULED,
    paper,
    await getCompanyLists(),
  )
  await readPaper()
  const codes = () => items.value.map(({ skuList }) => skuList[0]?.barCode)
  const [given, own] = codes()
  expect([given, own]).toEqual([expect.stringMatching(/^\d{13}$/), '6921'])

  // The item's own barcode is put on other goods too, since it is exchanged separately from those
  // of the SKUs.
  const spuBarCode = items.value[0]?.spuBarCode
  db.update('spus', GOODS.shirt.spuId, { spuBarCode })
  const take = 'UPDATE goodsUnits SET barCode = ? WHERE goodsId = ?'
  db.run(take, given ?? '', GOODS.unused.id)
  // With 6921 taken as well, its staying shows that only given codes are exchanged.
  db.run(take, '6921', GOODS.stopped.id)
  await replaceTakenBarCodes(items.value)
  expect(codes()).toEqual([expect.stringMatching(/^\d{13}$/), '6921'])
  expect(codes()[0]).not.toBe(given)
  expect(items.value[0]?.spuBarCode).toMatch(/^\d{13}$/)
  expect(items.value[0]?.spuBarCode).not.toBe(spuBarCode)
})
