/*
 * Runs the loading and saving of the goods editor against the shop that `connectShop` provides,
 * with no window to answer: a confirmation always gets yes, and toasts do nothing. The tests
 * change the draft as a user would, and `save` turns the outcome into an id. What was stored is
 * then read from the database itself, not from the editor.
 */
import { expect, it, vi } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { sleep } from '@/foundation/core/time/clock'
import { showConfirm } from '@/foundation/platform'
import { findGoods, raiseLockVersions, readUnits } from '../../../../backend/books/catalogue/read'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { connectShop } from '../../../../backend/connectShop'
import { loadEditor } from './loadEditor'
import type { GoodsEditor } from './editor'
import { saveGoodFun } from './saveGoods'

vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(async () => true),
  // Its timer would ring after the page has gone.
  toastShow: vi.fn(),
}))

/**
 * Gives 0 where the save returns nothing, so a test can expect a save that did not go through by
 * comparing with 0.
 */
async function save(editor: GoodsEditor): Promise<number> {
  const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }
  return (await saveGoodFun(editor, ticket))?.goodModel.id ?? 0
}

it('two people who add goods at the same time get a barcode each, without being asked', async () => {
  const db = connectShop()
  const add = (goodName: string) => loadEditor({ good: { goodName } })
  // Both editors are loaded before either is saved, so neither draft can know of the other.
  const editors = [await add('新茶'), await add('陈茶')]
  const barCodes: unknown[] = []
  for (const editor of editors) {
    editor.draft.single.goodsSn = editor.draft.good.name
    const id = await save(editor)
    barCodes.push(...readUnits(db, [id])(id).map(({ barCode }) => barCode))
  }
  expect(barCodes).toEqual([expect.stringMatching(/^\d{13}$/), expect.stringMatching(/^\d{13}$/)])
  expect(new Set(barCodes).size).toBe(2)
})

it('a copy keeps its new goods numbers also where its barcodes come after them', async () => {
  connectShop()
  ServerConfig.companyConfigData = { 'goodsSngennerator.enable': 1 }
  const ask = fetch
  // Holds back only the barcode reply, by 50 ms, so the goods numbers are there first. A barcode
  // step that wrote back an older copy of the SKUs would then blank them.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const reply = await ask(...request)
    if (String(request[0]).includes('getMultipleNextBarcode.ac')) await sleep(50)
    return reply
  })
  const { draft } = await loadEditor({ id: GOODS.shirt.id, isCopyAdd: true })
  ServerConfig.companyConfigData = {}
  expect(draft.selectedSpecList.filter(({ goodsSn }) => !goodsSn)).toEqual([])
})

it('a save that replaces all SKUs keeps what a colleague has changed meanwhile', async () => {
  const db = connectShop()
  const copy = await loadEditor({ id: GOODS.shirt.id, isCopyAdd: true })
  const id = await save(copy)
  const editor = await loadEditor({ id })
  editor.draft.multSpecIsOpen = false
  editor.draft.single.goodsSn = 'ONE'
  db.update('spus', editor.draft.spuId!, { remark: '同事写的' })
  // Makes the versions that the editor loaded out of date, as a colleague's save would.
  raiseLockVersions(db, [id])
  // The first save meets the conflict and stores nothing. The second one stores both the user's
  // number and the colleague's remark.
  expect(await save(editor)).toBe(0)
  expect(showConfirm).toHaveBeenCalledWith(expect.stringContaining('其他账号'), expect.anything())
  expect(findGoods(db, await save(editor))).toMatchObject({ goodsSn: 'ONE', remark: '同事写的' })
})
