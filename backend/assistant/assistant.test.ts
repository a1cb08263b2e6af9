/*
 * Exercises the assistant's endpoints through the app: the streamed chat and its history, the
 * profile, the picture index and selling points. The tests share one shop and its database, so
 * what one writes stays for those after it. The history check expects exactly two IMSellPoint
 * rows, so another answered question to that application ahead of it would break it.
 */
import { expect, it } from 'vitest'
import type { ReplyEvent } from '@/features/assistant/assistantTypes'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { ACCOUNTS } from '../session/accounts'
import { openSession } from '../session/sessions'
import { testShop } from '../testShop'
import { FAILING_QUESTION, REFUSED_QUESTION } from './replies'

const { db, app, asOwner } = testShop()

/**
 * Sends the question in the owner's session. Reading the body as text waits until the stream has
 * closed; the blank lines between events then split them.
 */
async function ask(appId: string, query: string): Promise<ReplyEvent[]> {
  const headers = { ZELSessionSID: openSession(db, ACCOUNTS.owner.id) }
  const body = JSON.stringify({ appId, query, beautifyQuery: query })
  const response = await app.request('/cloud/ths/zel/ai/aiChat.ac', {
    method: 'POST',
    headers,
    body,
  })
  const events = (await response.text()).split('\n\n').filter(Boolean)
  return events.map((event) => JSON.parse(event.replace('data: ', '')))
}

it('streams a reply that is cut inside an escape, and keeps it', async () => {
  const events = await ask('IMSellPoint', '写卖点')
  const pieces = events.map(({ object }) => object?.reply ?? '')
  // Such a piece ends in the middle of a JSON escape, so it cannot be parsed by itself.
  expect(pieces.some((piece) => piece.endsWith('\\'))).toBe(true)
  const last = events[events.length - 1]?.object
  expect(pieces.join('')).toBe(last?.aiCallDtVO?.rawReply)
  expect(JSON.parse(pieces.join('')).relevant_sections[0].content_excerpt).toMatch(
    /^示例文案，非AI生成/,
  )

  await ask('IMSellPoint', FAILING_QUESTION)
  // A refusal is a lone event and leaves no row, so the history starts with the failed question,
  // followed by the first one.
  expect(await ask('IMSellPoint', REFUSED_QUESTION)).toMatchObject([{ statusCode: 0 }])
  const history = await asOwner('/ths/zel/ai/getAiChatWindowInfo.ac', { appId: 'IMSellPoint' })
  expect(history.object).toMatchObject({
    aiCallDtListContainer: { rows: [{ beautifyQuery: FAILING_QUESTION }, { status: 1 }] },
  })
})

it('lets nobody replace a profile that she has not read', async () => {
  const path = '/ai/saveOrUpdateAgentConfig.ac'
  const { object } = await asOwner<{ object: { id: number } }>(path, { config: '{"a":1}' })
  // A profile is stored by now, so a save without its id is refused; the next one names the id and
  // goes through.
  expect(await asOwner(path, { config: '{}' })).toMatchObject({ statusCode: 0 })
  expect(await asOwner(path, { config: '{"a":2}', id: object.id })).toMatchObject({ statusCode: 1 })
  expect(await asOwner('/ai/getAgentConfig.ac')).toMatchObject({ object: { config: '{"a":2}' } })
})

it('finds by a photo only the goods whose pictures have arrived', async () => {
  const images = '/admin/inner/goods/searchimage'
  const search = (region: string) =>
    asOwner(`${images}/searchGoodsByImage.ac`, { imgUrl: 'photo', region })
  const withStatus = (searchImageStatus: number) =>
    asOwner('/admin/inner/goods/es/searchGoods.ac', { isOnlyShowImageGoods: 1, searchImageStatus })
  const { chips, apples } = GOODS

  const uploaded = await asOwner(`${images}/uploadGoodsImages.ac`, [chips.goodsSn, apples.goodsSn])
  // Apples have no picture, so they come back as lacking while chips enter the index.
  expect(uploaded.object).toMatchObject([{ goodsSn: apples.goodsSn }])
  expect(await withStatus(2)).toMatchObject({ optionList: [{ goodsSn: chips.goodsSn }] })
  expect(await search('0,9,0,9')).toMatchObject({ object: [] })

  db.run('UPDATE searchImages SET uploadTime = 0')
  expect(await withStatus(1)).toMatchObject({ optionList: [{ goodsSn: chips.goodsSn }] })
  expect(await search('0,9,0,9')).toMatchObject({
    content: '示例结果，未比对照片',
    object: [{ goodId: chips.id, spuName: chips.name }],
  })
  // Read as x1, x2, y1, y2, this region runs from 0 to 0 across and is refused.
  expect(await search('0,0,9,9')).toMatchObject({ statusCode: 0 })
})

it('lists pictured goods for the index under the category above theirs too', async () => {
  const { goodsSn } = GOODS.chips
  const child = db.get<{ id: number; pid: number }>('SELECT id, pid FROM categories WHERE pid > 0')!
  // Moves the chips into a subcategory, so that the search by its parent has to look below the
  // category asked for.
  db.run(
    'UPDATE spuCategories SET categoryId = ? WHERE spuId = (SELECT spuId FROM skus WHERE goodsSn = ?)',
    child.id,
    goodsSn,
  )
  const query = { isOnlyShowImageGoods: 1, searchKey: goodsSn, categoryIdsStr: child.pid }
  const found = await asOwner('/admin/inner/goods/es/searchGoods.ac', query)
  expect(found).toMatchObject({ optionList: [{ goodsSn }] })
})

it('keeps a selling point for all SKUs of its goods item', async () => {
  const { goodsSn, id } = GOODS.chips
  // The number names one SKU, but the text is stored on the goods item that its SKUs share.
  await asOwner('/admin/inner/goods/updateGoodsExtra.ac', { goodsSn, sellPoint: '脆' })
  const sku = await asOwner(`/admin/inner/goods/getGoodsSkuJsonById.ac?id=${id}`)
  expect(sku).toMatchObject({ goodsExtraVO: { sellPoint: '脆' } })
})
