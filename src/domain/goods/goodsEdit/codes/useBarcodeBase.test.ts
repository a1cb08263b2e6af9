import { expect, it, vi } from 'vitest'
import { newGoodsDraft } from '../../rules/draft/goodsDraft'
import { goodsBarCodeOf, setGoodsBarCode } from '../../rules/draft/goodsCodes'
import type { GoodsEditor } from '../editor'
import { useBarcodeBase } from './useBarcodeBase'

const VINEGAR = '6950000000033'

it.each([
  [VINEGAR, '老灶台 陈醋'],
  ['A-7', ''],
])('names the goods after the barcode that they still have (%s)', async (typed, name) => {
  const draft = newGoodsDraft()
  const editor: GoodsEditor = {
    ...{ draft, isCopyAdd: false, clientItems: [], attrList: [], unevenPrices: [] },
    logStep: vi.fn(),
  }
  const object = { goodName: '老灶台 陈醋', barcode: VINEGAR }
  vi.stubGlobal('fetch', async () => {
    setGoodsBarCode(draft, typed)
    return new Response(JSON.stringify({ statusCode: 1, object }))
  })
  setGoodsBarCode(draft, VINEGAR)
  await useBarcodeBase(editor).fillFrom(VINEGAR)
  expect([goodsBarCodeOf(draft), draft.good.name]).toEqual([typed, name])
})
