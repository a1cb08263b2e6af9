import { expect, it, vi } from 'vitest'
import { RULED } from '../roads'
import { goods, LISTS, option, read } from '../rules/fixtures'
import type { ThirdPartyImport } from '../types'
import { useImportItems } from './useImportItems'

const noCodes = vi.hoisted(() => () => Promise.resolve([]))

vi.mock('../api', () => ({ aiQueryGoodsList: noCodes }))
vi.mock('./numberSeries', () => ({
  takeCodes: () => Promise.resolve(new Map()),
  useNumberSeries: () => ({ generateMultipleGoodsSn: noCodes, restart: () => undefined }),
}))

it('goods that were renamed and stored are found again when the paper is read anew', async () => {
  const rows = ['茶', '咖啡'].map((goodsName) => read({ goodsName, quantity: 2 }))
  const paper = { ruledGoodsList: rows, bindAttrs: ['goodsName'] } as unknown as ThirdPartyImport
  const first = useImportItems(RULED, paper, LISTS)
  await first.readPaper()
  first.keepStored('茶', goods([option()], { name: '龙井茶' }))

  const again = useImportItems(RULED, paper, LISTS)
  await again.readPaper()
  expect(again.items.value.map(({ relationGoodsName }) => relationGoodsName)).toEqual([
    '龙井茶',
    '',
  ])
})
