/*
 * Checks the album's rules at their edges: the wording of ages, the counting and cutting of text,
 * the grid of days, and the making of a new post. A fixed `NOW` is passed in, so results do not
 * depend on the day of the run.
 */
import { expect, it } from 'vitest'
import type { AlbumMedia } from '../types'
import { gridLinesOf } from './media'
import { formatMsgTime, newPost, textLength, withinLimit } from './posts'

/**
 * Months count from 0, so this is noon on 20 June, local time.
 */
const NOW = new Date(2026, 5, 20, 12).getTime()
const [MINUTE, HOUR, DAY] = [60_000, 3_600_000, 86_400_000]

/**
 * `sourceId` differs from `id` by 100, so a mix-up of the two shows in the results.
 */
const media = (id: number, createTime = NOW): AlbumMedia => ({
  id,
  type: 'image',
  url: `/${id}`,
  sourceId: id + 100,
  createTime,
  name: '',
  referGoodsCount: 0,
  referShopPostCount: 0,
})

// The rows sit on the borders: one millisecond past the hour changes the unit from minutes to
// hours.
it.each([
  [NOW + HOUR, '1分钟前'],
  [NOW - MINUTE, '1分钟前'],
  [NOW - HOUR, '60分钟前'],
  [NOW - HOUR - 1, '1小时前'],
  [NOW - DAY, '24小时前'],
  [NOW - 15 * DAY, '15天前'],
  [new Date(2026, 2, 5, 9, 7).getTime(), '3-5 9:7'],
  [new Date(2025, 11, 31, 23, 0).getTime(), '2025-12-31 23:0'],
])('a post of %d reads %s', (time, text) => expect(formatMsgTime(time, NOW)).toBe(text))

it('counts a line feed twice, and cuts no emoji in two', () => {
  expect(textLength('茶\n叶')).toBe(4)
  // 299 + 2 = 301, capped at 300.
  expect(textLength(`${'茶'.repeat(299)}\n`)).toBe(300)
  expect(withinLimit(`${'茶'.repeat(298)}\n叶`)).toBe(`${'茶'.repeat(298)}\n`)
  // The emoji needs 2 units where 1 is left. The sign after it would fit, but goes as well.
  expect(withinLimit(`${'茶'.repeat(299)}🍵叶`)).toBe('茶'.repeat(299))
})

it('lays a day out in lines, also when it goes on later, and names other years', () => {
  const [newYear, eve] = [new Date(2026, 0, 1).getTime(), new Date(2025, 11, 31, 23).getTime()]
  // Picture 6 comes after the other day has begun, yet joins the first day as its fifth, on a
  // second line without a label.
  const rows = [...[1, 2, 3, 4].map((id) => media(id, newYear)), media(5, eve), media(6, newYear)]
  expect(
    gridLinesOf(rows, NOW).map(({ label, items, day }) => [label, items.at(-1)?.id, day.length]),
  ).toEqual([
    ['01-01', 4, 5],
    [undefined, 6, 5],
    ['2025-12-31', 5, 1],
  ])
})

it('begins a post with each picture and goods number once, and never with a relation’s id', () => {
  const related = { id: 77, imgId: 5, url: '/a' }
  const sku = { goodsId: 11, goodsSn: 'A', goodsName: '衫 红', imgUrl: '/b' }
  const post = newPost({
    imgsSpList: [related],
    imgsList: [related, media(1)],
    skuGoodsImg: Array.from({ length: 9 }, (_, index) => ({ imgUrl: `/sku${index}` })),
    videoList: { sourceId: 3, url: '/cover', videoUrl: '/video', titleImgUrl: '/cover' },
    relationGoodsList: {
      goodsSn: 'A,A',
      goodsName: '衫',
      imgUrl: '',
      skuRelationGoodsList: [sku, sku],
    },
  })
  // There are 11 different pictures, /a, /1 and nine of the SKUs, but the video leaves 8 places.
  expect(post.postAlbumVOList).toHaveLength(8)
  // `toEqual` passes over undefined fields, so these objects also show that 77 did not become a
  // `mediaId`.
  expect(post.postAlbumVOList.slice(0, 3)).toEqual([
    { imgId: 5, imgUrl: '/a' },
    { imgId: 101, imgUrl: '/1', mediaId: 1 },
    { imgUrl: '/sku0' },
  ])
  expect(post.shopPostVideoVOList).toEqual([
    { videoId: 3, videoUrl: '/video', titleImgUrl: '/cover' },
  ])
  // The goods numbered "A,A" gives way to its SKUs, and the two equal ones become one.
  expect(post.postGoodsVOList).toEqual([sku])
})
