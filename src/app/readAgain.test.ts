/*
 * Checks, for several readers, that a second and shorter reply does not lose what the first one
 * told. Each case stubs fetch with two replies, reads twice, and lets refilled complete the second
 * result from the first. The outcome must equal what was opened at first.
 */
import { expect, test, vi } from 'vitest'
import { getOneShopPost } from '@/features/album/api'
import { getCrowd } from '@/features/marketing/crowds/api'
import { getFlashSale } from '@/features/marketing/flashSales/api'
import { getWatermarkConfig } from '@/features/settings/watermark/api'
import { getNotice } from '@/features/settings/workNotices/api'
import { getFreightTemplet } from '@/features/shop/freightApi'
import { refilled } from '@/foundation/core/http/sent'

/** Each with its reply, of which only the first member comes a second time. */
test.each<[string, () => Promise<object>, object]>([
  [
    'work notice',
    () => getNotice(2, 3),
    { noticeId: 3, noticeSwitch: 1, noticeChannelTypes: [1], noticeRange: 1, roleOrUserIds: [4] },
  ],
  [
    'post',
    () => getOneShopPost(7),
    { postVO: { id: 7, content: '上新' }, postAlbumVOList: [{ imgUrl: 'a' }] },
  ],
  [
    'freight template',
    () => getFreightTemplet(2),
    { deliveryFeeTempletVO: { id: 2 }, deliveryFeeTempletItemList: [{ initFee: 5 }] },
  ],
  ['crowd', () => getCrowd(5), { name: '老客', rules: [{ field: 'birthday', values: [] }] }],
  ['flash sale', () => getFlashSale(5), { id: 5, flashSaleGoodsList: [{ goodsSn: 'HX1' }] }],
  [
    'watermark',
    getWatermarkConfig,
    { watermarkApplyConfig: '1,2', watermarkStyleConfigList: [{ position: 'se' }] },
  ],
])('a %s that is read again keeps what only that reply lacks', async (_, read, told) => {
  // For the post, the second reply holds postVO alone, so its album list can only come from the
  // first reading.
  const replies = [told, Object.fromEntries(Object.entries(told).slice(0, 1))]
  // Each request takes the next reply off the list, so a reader must send exactly one request per
  // reading.
  vi.stubGlobal('fetch', async () => Response.json({ statusCode: 1, object: replies.shift() }))
  const opened = await read()
  expect(refilled(await read(), opened)).toEqual(opened)
})
