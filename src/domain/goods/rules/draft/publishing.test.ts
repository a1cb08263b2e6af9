/*
 * Pins the wording of the album and shop messages, and which lock version a stored draft holds
 * after its goods were listed beside it.
 */
import { expect, it } from 'vitest'
import { type GoodsDraft, newGoodsDraft } from './goodsDraft'
import { refreshedText, takenOffText, withPublishingOf } from './publishing'

// Three names still fit MAX_NAMED; a fourth is not named, only counted.
it.each([
  [[], '批量更新相册成功'],
  [['A', 'B', 'C'], '批量更新相册成功,其中 A,B,C从未发布过相册,无法更新。'],
  [['A', 'B', 'C', 'D'], '批量更新相册成功,其中 A、B、C等4个商品从未发布过相册,无法更新。'],
])('an update that misses %j says %s', (missed, text) => {
  expect(refreshedText(missed)).toBe(text)
})

it('names the goods that a flash sale keeps on sale', () => {
  expect(takenOffText(['A', 'B'])).toContain('其中【A、B】等商品')
})

function goods(name: string, optimisticLockVersion: number, isListed: 0 | 1): GoodsDraft {
  const draft = newGoodsDraft()
  draft.good.name = name
  Object.assign(draft.single, { id: 7, optimisticLockVersion, wechatShopOnsaleStatus: isListed })
  return draft
}

// Both cases take over listing status 1. With equal names only versions differ, so the latest
// draft is returned with version 2; a different name keeps version 1.
it.each([
  ['红茶', 2],
  ['renamed by a colleague', 1],
])('follows the listing of goods that are now %s, at version %d', (name, optimisticLockVersion) => {
  expect(withPublishingOf(goods('红茶', 1, 0), goods(name, 2, 1))).toMatchObject({
    good: { name: '红茶' },
    single: { wechatShopOnsaleStatus: 1, optimisticLockVersion },
  })
})
