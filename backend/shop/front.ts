/*
 * Serves what surrounds the goods in the shop: banners, a notice, service tags and the return
 * address. Each is one shop document, so a save writes it whole, and lists lose whatever isn't
 * sent again. Banner addresses are stored as paths; the host is put in front when they are read
 * and cut off when they are saved. Only the return address carries a version that is checked on
 * saving.
 */
import type {
  ReturnAddress,
  ServiceTag,
  ShopBanner,
  ShopNotice,
} from '@/features/shop/settingsTypes'
import { issueUploadForm } from '../files/uploads'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { checkLockVersion, ok, refuse } from '../frame/replies'
import { readShopDocument, removeShopDocument, storeShopDocument } from './documents'

const PATH = '/admin/shop/wechat/wechatShop'
const ADDRESS_PATH = '/admin/shop/wechat/memberOrdersAfterSalesAddress'
const MOST_BANNERS = 5

type StoredBanner = ShopBanner & { id: number }

const bannersOf = (db: Database) => readShopDocument<StoredBanner[]>(db, 'banners') ?? []

const hostOf = (origin: string) => origin.replace(/^https?:/, '')

/** This server answers on another port at every start, so only the path is stored. */
const pathOf = (address: string) => address.replace(/^\/\/[^/]+/, '')

function saveBanners({ db, input }: Call) {
  const sent = input.jsonList<ShopBanner>({
    id: 'number',
    title: 'text',
    type: 'text',
    typeValue: 'text',
    showOrder: 'number',
    createTime: 'number',
    cid: 'number',
    imageUrl: 'text',
  })
  if (sent.length > MOST_BANNERS) refuse(`最多只能有${MOST_BANNERS}张图片`)
  // New banners are numbered on from the highest stored id: with 1 and 4 stored, two new ones get
  // 5 and 6. The 0 covers an empty list, for which Math.max would give -Infinity.
  let lastId = Math.max(0, ...bannersOf(db).map(({ id }) => id))
  const banners = sent.map((banner) => ({
    ...banner,
    id: banner.id ?? ++lastId,
    imageUrl: pathOf(banner.imageUrl ?? ''),
  }))
  // Stored in display order, so reading needs no sort. Equal showOrder values keep the order in
  // which they were sent.
  banners.sort((one, other) => one.showOrder - other.showOrder)
  storeShopDocument(db, 'banners', banners)
  return ok()
}

const bannerEndpoints = [
  endpoint(`${PATH}/getWechatShopMainImageInfo.ac`, ({ db, origin }) =>
    ok(bannersOf(db).map((banner) => ({ ...banner, imageUrl: hostOf(origin) + banner.imageUrl }))),
  ),
  endpoint(`${PATH}/saveWechatShopMainImageInfo.ac`, 'shopConfigEdit', saveBanners),
  endpoint(`${PATH}/deleteWechatShopMainImage.ac`, 'shopConfigEdit', ({ db, input }) => {
    const id = Number(input.json<number>('number'))
    const left = bannersOf(db).filter((banner) => banner.id !== id)
    // An unchanged length shows that no banner had this id.
    if (left.length === bannersOf(db).length) refuse('图片不存在或已被删除')
    storeShopDocument(db, 'banners', left)
    return ok()
  }),
  endpoint('/ths/zel/oss/getWechatShopBannerUploadUrl.ac', 'shopConfigEdit', (call) =>
    ok(issueUploadForm(call, { answersHost: true })),
  ),
]

const noticeEndpoints = [
  endpoint(`${PATH}/notice/getNotice.ac`, ({ db }) =>
    ok(readShopDocument<ShopNotice>(db, 'notice')),
  ),
  endpoint(`${PATH}/notice/saveNotice.ac`, 'shopConfigEdit', ({ db, input }) => {
    const notice = input.json<ShopNotice>({
      id: 'number',
      title: 'text',
      content: 'text',
      state: 'number',
    })
    // Checked before storing, because the single stored notice would be overwritten.
    if (!notice.title || !notice.content) refuse('公告标题和内容不能为空')
    // There is just one notice, so an id of 0 or none becomes 1.
    storeShopDocument(db, 'notice', { ...notice, id: notice.id || 1 })
    return ok()
  }),
]

const tagEndpoints = [
  endpoint(`${PATH}/getServiceIdent.ac`, ({ db }) =>
    ok({ wechatShopServiceTagVOS: readShopDocument<ServiceTag[]>(db, 'serviceTags') ?? [] }),
  ),
  endpoint(`${PATH}/saveOrUpdateServiceTag.ac`, 'shopConfigEdit', ({ db, input }) => {
    const tags = input.jsonList<ServiceTag>({ id: 'number', name: 'text' })
    // A tag without an id takes its place in the list, counted from 1: the third gets 3.
    const stored = tags.map((tag, index) => ({ ...tag, id: tag.id || index + 1 }))
    storeShopDocument(db, 'serviceTags', stored)
    return ok(undefined, '保存成功')
  }),
]

function saveReturnAddress({ db, input }: Call) {
  const sent = input.json<ReturnAddress>({
    id: 'number',
    sellerRecipientName: 'text',
    sellerCellphone: 'text',
    sellerRecipientProvincesId: 'number',
    sellerRecipientCityId: 'number',
    sellerRecipientCountyId: 'number',
    sellerRecipientArea: 'text',
    sellerToPoint: 'text',
    optimisticLockVersion: 'number',
  })
  const stored = returnAddressOf(db)
  // The first address has nothing to be checked against.
  if (stored) checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
  if (!sent.sellerRecipientName || !sent.sellerCellphone || !sent.sellerToPoint) {
    refuse('请完善收货地址')
  }
  const now = Date.now()
  // Later entries win: now counts as createTime only when neither the stored nor the sent address
  // has one. The id, updateTime and version come last, so sent values can't replace them. The
  // version grows from the stored one, 1 to 2, and a first address gets 1.
  storeShopDocument(db, 'returnAddress', {
    createTime: now,
    ...stored,
    ...sent,
    id: stored?.id ?? 1,
    updateTime: now,
    optimisticLockVersion: (stored?.optimisticLockVersion ?? 0) + 1,
  })
  return ok()
}

/** Where buyers send goods back to. */
export const returnAddressOf = (db: Database) =>
  readShopDocument<Required<ReturnAddress>>(db, 'returnAddress')

const addressEndpoints = [
  endpoint(`${ADDRESS_PATH}/get.ac`, ({ db }) => ok(returnAddressOf(db))),
  endpoint(`${ADDRESS_PATH}/saveOrUpdate.ac`, 'shopOrderEdit', saveReturnAddress),
  endpoint(`${ADDRESS_PATH}/delete.ac`, 'shopOrderEdit', ({ db, input }) => {
    // With no address stored the left side is undefined, so deleting twice is refused too.
    if (returnAddressOf(db)?.id !== input.requiredNumber('id')) refuse('地址不存在或已被删除')
    removeShopDocument(db, 'returnAddress')
    return ok()
  }),
]

/** What buyers see around the goods. */
export const frontArea: Area = {
  endpoints: [...bannerEndpoints, ...noticeEndpoints, ...tagEndpoints, ...addressEndpoints],
  seed(db) {
    // Pictures must be seeded before this runs. With none in the album, the shop starts with an
    // empty list of banners.
    const pictures = db.all<{ url: string }>(
      "SELECT url FROM pictures WHERE module = 'goodsAlbum' LIMIT 2",
    )
    const details = {
      title: '',
      type: 'adv',
      typeValue: 'onlyShow',
      createTime: Date.now(),
      cid: 1,
    }
    const banners = pictures.map(({ url }, index) => ({
      ...details,
      id: index + 1,
      showOrder: index + 1,
      imageUrl: url,
    }))
    // Stored without pathOf, so the picture urls are expected to be paths already, as reading puts
    // the host in front of them.
    storeShopDocument(db, 'banners', banners)
    storeShopDocument(db, 'notice', {
      id: 1,
      title: '满200元包邮',
      state: 1,
      content: '<p>每天<b>16:00</b>前付款的订单，当天发货。</p>',
    })
    storeShopDocument(db, 'serviceTags', [
      { id: 1, name: '正品保证' },
      { id: 2, name: '7天退换' },
    ])
    storeShopDocument(db, 'returnAddress', {
      id: 1,
      sellerRecipientName: '陈国华',
      sellerCellphone: '13800000001',
      sellerRecipientProvincesId: 330000,
      sellerRecipientCityId: 330100,
      sellerRecipientCountyId: 330106,
      sellerRecipientArea: '浙江省杭州市西湖区',
      sellerToPoint: '文三路100号1号仓',
      optimisticLockVersion: 1,
    })
  },
}
