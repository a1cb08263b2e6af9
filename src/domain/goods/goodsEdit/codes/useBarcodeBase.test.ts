/*
 * Tests how an imported record changes a draft. Each test builds a new editor around an empty
 * draft, runs one function of the barcode base and reads the draft afterwards.
 */
import { expect, it, vi } from 'vitest'
import { newGoodsDraft } from '../../rules/draft/goodsDraft'
import { goodsBarCodeOf, setGoodsBarCode } from '../../rules/draft/goodsCodes'
import type { GoodsEditor } from '../editor'
import { useBarcodeBase } from './useBarcodeBase'

const VINEGAR = '6950000000033'

function openEditor() {
  const draft = newGoodsDraft()
  const editor: GoodsEditor = {
    draft,
    isCopyAdd: false,
    clientItems: [],
    attrList: [],
    unevenPrices: () => new Set(),
    logStep: vi.fn(),
  }
  return { draft, editor }
}

it('leaves the goods their pictures where the public record has none', async () => {
  const { draft, editor } = openEditor()
  const photo = { id: 1, imgId: 1, url: '/photo' }
  draft.single.imgList = [photo]
  await useBarcodeBase(editor).setImportGoodsInfo({ barcode: VINEGAR })
  expect(draft.single.imgList).toEqual([photo])
})

// The first row keeps the barcode and gets the name. The second ends with another barcode, so the
// reply is dropped and the name stays empty.
it.each([
  [VINEGAR, '老灶台 陈醋'],
  ['A-7', ''],
])('names the goods after the barcode that they still have (%s)', async (typed, name) => {
  const { draft, editor } = openEditor()
  const object = { goodName: '老灶台 陈醋', barcode: VINEGAR }
  // The barcode is changed inside the stub, which places the edit after the request has started
  // and before its reply is read.
  vi.stubGlobal('fetch', async () => {
    setGoodsBarCode(draft, typed)
    return new Response(JSON.stringify({ statusCode: 1, object }))
  })
  setGoodsBarCode(draft, VINEGAR)
  await useBarcodeBase(editor).fillFrom(VINEGAR)
  expect([goodsBarCodeOf(draft), draft.good.name]).toEqual([typed, name])
})
