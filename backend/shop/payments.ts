/*
 * Keeps the ways in which buyers may pay and, for four of them, the warehouse and account that
 * their orders lead to. The config is one shop document laid over defaults; a save merges the
 * request into it, stores it and rebuilds the rows of shopPaymentDefaults. An order's place is
 * later read from the document, not from those rows. The area also serves the picture of the
 * transfer code and the accounts to choose from: for store 0 those of all stores, for another its
 * own and those of no store.
 */
import type { ShopPayConfig, StorePayConfig } from '@/features/shop/settingsTypes'
import { balanceAccountId } from '../books/documents'
import { issueUploadForm, PAY_CODE_MODULE } from '../files/uploads'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'
import { readShopDocument, storeShopDocument } from './documents'

const PATH = '/admin/shop/wechat/wechatShop'

/**
 * Stands in for a store without an entry: both halves are null, so both fall through to the shop's
 * defaults.
 */
const NONE = { storehouseId: null, accountId: null }

/**
 * Holds until something is saved: paying on delivery, by wxpay and from the balance are on, and no
 * order has a place yet.
 */
const NEW_SHOP: ShopPayConfig = {
  id: 1,
  codSwitch: 1,
  auditCodPaymentSwitch: 1,
  codPaymentTip: '送货上门，当面付款',
  alipaySwitch: 0,
  wxpaySwitch: 1,
  wechatQrcodeTransferSwitch: 0,
  balanceSwitch: 1,
  codDefaultStorehouseId: null,
  codDefaultAccountId: null,
  wxpayDefaultStorehouseId: null,
  wxpayDefaultAccountId: null,
  wechatQrcodeDefaultStorehouseId: null,
  wechatQrcodeDefaultAccountId: null,
  balanceDefaultStorehouseId: null,
  balanceDefaultAccountId: null,
  lstStorePayConfig: [],
}

/** As the app sends them, in `payType`. */
export const SHOP_PAY_METHODS = { cod: 1, wxpay: 2, wechatQrcode: 3, balance: 4 } as const

/**
 * Stored fields win over NEW_SHOP, and a field that the document lacks keeps its default, so
 * lstStorePayConfig is an array even before the first save.
 */
export const payConfigOf = (db: Database) => ({
  ...NEW_SHOP,
  ...readShopDocument<ShopPayConfig>(db, 'payConfig'),
})

type Place = Pick<StorePayConfig, 'storehouseId' | 'accountId'>

/** Where an order goes that was paid in this way at this store: its own place, or else the shop's. */
export function paymentDefaultsOf(
  db: Database,
  method: keyof typeof SHOP_PAY_METHODS,
  storeId = 0,
): Place {
  const config = payConfigOf(db)
  const own = config.lstStorePayConfig.find(
    (entry) => entry.payType === SHOP_PAY_METHODS[method] && entry.storeId === storeId,
  )
  // Each half falls back alone: an entry with a warehouse but a null account keeps its warehouse
  // and takes the shop's account. Since ?? passes over null and undefined alone, warehouse 0
  // counts as chosen and stays.
  const { storehouseId, accountId } = own ?? NONE
  return {
    storehouseId: storehouseId ?? config[`${method}DefaultStorehouseId`],
    accountId: accountId ?? config[`${method}DefaultAccountId`],
  }
}

const SHAPE: Shape<ShopPayConfig> = {
  id: 'number',
  codSwitch: 'number',
  auditCodPaymentSwitch: 'number',
  codPaymentTip: 'text',
  alipaySwitch: 'number',
  wxpaySwitch: 'number',
  wechatQrcodeTransferSwitch: 'number',
  balanceSwitch: 'number',
  codDefaultStorehouseId: 'number',
  codDefaultAccountId: 'number',
  wxpayDefaultStorehouseId: 'number',
  wxpayDefaultAccountId: 'number',
  wechatQrcodeDefaultStorehouseId: 'number',
  wechatQrcodeDefaultAccountId: 'number',
  balanceDefaultStorehouseId: 'number',
  balanceDefaultAccountId: 'number',
  lstStorePayConfig: [
    { storeId: 'number', payType: 'number', storehouseId: 'number', accountId: 'number' },
  ],
}

function savePayConfig({ db, input }: Call) {
  // A request may hold just a few fields; the others come from the stored config, so the checks
  // below see the whole of it.
  const config = { ...payConfigOf(db), ...input.json<ShopPayConfig>(SHAPE) }
  const { codSwitch, alipaySwitch, wxpaySwitch, wechatQrcodeTransferSwitch, balanceSwitch } = config
  if (!(codSwitch || alipaySwitch || wxpaySwitch || wechatQrcodeTransferSwitch || balanceSwitch)) {
    refuse('请至少选择一种支付方式!')
  }
  // Gives the shop-wide places the form of store entries, so that one loop checks and inserts
  // both. For example, cod becomes payType 1 with codDefaultStorehouseId and codDefaultAccountId.
  const shopWide = Object.entries(SHOP_PAY_METHODS).map(([method, payType]) => {
    const key = method as keyof typeof SHOP_PAY_METHODS
    return {
      payType,
      storehouseId: config[`${key}DefaultStorehouseId`],
      accountId: config[`${key}DefaultAccountId`],
    }
  })
  storeShopDocument(db, 'payConfig', config)
  // The rows mirror the config just stored, so the old ones go first; otherwise places no longer
  // chosen would stay behind.
  db.run('DELETE FROM shopPaymentDefaults')
  const balanceId = balanceAccountId(db)
  for (const place of [...shopWide, ...(config.lstStorePayConfig ?? [])]) {
    const { payType, storehouseId, accountId } = place
    const isFromBalance = payType === SHOP_PAY_METHODS.balance
    // Both sides must agree. Payment 4 into a cash account gives true !== false, and payment 2
    // into the balance account gives false !== true, so both are refused. Without an account there
    // is nothing to check.
    if (accountId && isFromBalance !== (accountId === balanceId)) {
      refuse('买家用余额付的款只能记入“余额支付”账户，其他支付方式不能使用该账户')
    }
    // 0 is the merged warehouse, which nobody can delete.
    db.insert('shopPaymentDefaults', { storehouseId: storehouseId || null, accountId })
  }
  return ok(undefined, '保存成功')
}

/** How the micro-shop's buyers pay, and where their orders go. */
export const paymentsArea: Area = {
  endpoints: [
    endpoint(`${PATH}/getWechatShopPayConfig.ac`, ({ db }) =>
      ok({
        wechatShopPayConfigVO: payConfigOf(db),
        lstQrcodeTransferImg: db.all(
          'SELECT id, url FROM pictures WHERE module = ? ORDER BY id DESC LIMIT 1',
          PAY_CODE_MODULE,
        ),
      }),
    ),
    endpoint(`${PATH}/saveWechatShopPayConfig.ac`, 'payConfig', savePayConfig),
    endpoint(`${PATH}/delQrcodeTransferImg.ac`, 'payConfig', ({ db }) => {
      // Reading shows just the newest picture, so the older ones must go too, or the one before
      // would appear in its place.
      db.run('DELETE FROM pictures WHERE module = ?', PAY_CODE_MODULE)
      return ok(undefined, '删除成功')
    }),
    endpoint('/admin/file/img/getWechatShopQrcodeTransferAlbumUploadUrl.ac', 'payConfig', (call) =>
      ok(issueUploadForm(call)),
    ),
    endpoint('/admin/inner/finance/account/accountByStoreIdGet.ac', ({ db, input }) =>
      ok(
        db.all(
          `SELECT id, name AS text, storeId, status FROM accounts
           WHERE (status = 1 OR :withDisabled)
             AND (:storeId = 0 OR coalesce(storeId, 0) IN (0, :storeId))
           ORDER BY showOrder, id`,
          { storeId: input.number('storeId') ?? 0, withDisabled: input.flag('showDisable') },
        ),
      ),
    ),
  ],
}
