import { expect, it, vi } from 'vitest'
import { readUnits } from '../../../../backend/books/catalogue/read'
import { connectShop } from '../../../../backend/connectShop'
import { loadEditor } from './loadEditor'
import { saveGoodFun } from './saveGoods'

it('two people who add goods at the same time get a barcode each, without being asked', async () => {
  const db = connectShop()
  const add = (goodName: string) => loadEditor({ good: { goodName } })
  const editors = [await add('新茶'), await add('陈茶')]
  const barCodes: unknown[] = []
  for (const editor of editors) {
    editor.draft.single.goodsSn = editor.draft.good.name
    const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }
    const id = (await saveGoodFun(editor, ticket))?.goodModel.id ?? 0
    barCodes.push(...readUnits(db, [id])(id).map(({ barCode }) => barCode))
  }
  expect(barCodes).toEqual([expect.stringMatching(/^\d{13}$/), expect.stringMatching(/^\d{13}$/)])
  expect(new Set(barCodes).size).toBe(2)
})
