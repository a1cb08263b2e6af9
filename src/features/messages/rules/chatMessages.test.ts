/*
 * Checks how rows of the chat service become what the chat and the list of conversations show.
 * Most cases feed a raw row through a conversion and compare its preview, copied text, label or
 * count. The rest cover picture addresses, where both the host and the width decide the result.
 */
import { expect, it } from 'vitest'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { CONTENT_TYPE, MESSAGETYPE } from '../chat/types'
import {
  bubblePicture,
  contentOfService,
  conversationOfService,
  copyTextOf,
  previewOf,
  securedAddress,
  shownPage,
  unreadTotal,
} from './chatMessages'

/**
 * The data is JSON within JSON: it is made a text first, then put into a payload that is made a
 * text again, so reading it takes two parses.
 */
const custom = (extension: string, data: unknown) => ({
  contentType: CONTENT_TYPE.custom,
  content: JSON.stringify({ extension, data: JSON.stringify(data) }),
})
const { ORDERDETAIL, COMMODITYDETAIL } = MESSAGETYPE

// Markup in a text stays as it is. An order without a number previews as nothing rather than as a
// bare label, and broken JSON gives empty texts instead of an error.
it.each([
  [{ contentType: 101, content: '<b>在吗' }, '<b>在吗', '<b>在吗'],
  [{ contentType: 103, content: '语音' }, '语音', '语音'],
  [{ contentType: 101, content: null }, '', ''],
  [{ contentType: 102, pictureElem: { small: { url: 'a' } } }, '[图片]', ''],
  [custom(ORDERDETAIL, { orderSn: 'WD1' }), '订单编号：WD1', 'WD1'],
  [custom(ORDERDETAIL, { other: 1 }), '', ''],
  [custom(COMMODITYDETAIL, { name: 'T恤', goodsSn: 'SP1' }), 'T恤', 'SP1'],
  [custom(COMMODITYDETAIL, { name: 'T恤' }), 'T恤', ''],
  [custom('other', { name: 'T恤' }), '', ''],
  [{ contentType: 110, content: '{' }, '', ''],
])('previews %j as %j, and copies %j', (message, preview, copied) => {
  const content = contentOfService(message)
  expect(previewOf(content)).toBe(preview)
  expect(copyTextOf(content)).toBe(copied)
})

it('labels the first message of a page, and those after more than five minutes', () => {
  // The gaps are 300,000 and 300,001 ms: exactly five minutes gets no label, one millisecond more
  // does.
  const page = [0, 300_000, 600_001].map((createTime) => ({ createTime, sendID: 'me' }))
  expect(shownPage(page, 'me').map(({ chartTime }) => !!chartTime)).toEqual([true, false, true])
})

it('lists a conversation whatever it lacks', () => {
  const listed = conversationOfService({ latestMsg: '', latestMsgSendTime: 0, unreadCount: '3' })
  expect(listed).toMatchObject({ content: undefined, chartTime: '', unreadCount: 3, nick: '' })
})

it.each([
  [[59, 40], 99],
  [[60, 40], '99+'],
  [[], 0],
])('sums the unread counts %j to %s', (counts, total) => {
  expect(unreadTotal(counts.map((count) => conversationOfService({ unreadCount: count })))).toBe(
    total,
  )
})

/**
 * The bucket may stand in the host or in the path; both forms must lead to the same thumbnail. The
 * height is 100 / 161 × 160 = 99.4, cut to 99. At a width of 160 the address stays untouched.
 */
const HOSTS = { storage: 'store.test', processing: 'pic.test' }
it.each([
  ['https://bucket.store.test/imfiles/1', 'https://bucket.pic.test/imfiles/1'],
  ['https://store.test/bucket/imfiles/1', 'https://bucket.pic.test/imfiles/1'],
])('shows the wide picture %s as a thumbnail', (url, thumbnail) => {
  expect(bubblePicture({ url, width: 161, height: 100 }, HOSTS)).toEqual({
    width: 160,
    height: 99,
    url: `${thumbnail}?imageView2/1/w/160/h/99`,
  })
  expect(bubblePicture({ url, width: 160, height: 100 }, HOSTS).url).toBe(url)
})

it.each([
  ['http://other.test/a', 'https://other.test/a'],
  ['//other.test/a', 'https://other.test/a'],
  ['http://shop.test/a', 'http://shop.test/a'],
])('fetches %s from %s', (url, address) => {
  // The setting is global and is not restored afterwards. Its path differs from that of the tested
  // address, so the match cannot rest on the whole prefix.
  ServerConfig.webServer = 'http://shop.test/zel'
  expect(securedAddress(url)).toBe(address)
})
