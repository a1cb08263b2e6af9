/*
 * Serves the settings of the marketplace shops: listing, reading, checking for duplicates, saving
 * and deleting. A shop and its sender's address lie in one row of eshops, while the screens
 * exchange them as two objects; toRecord splits the row and saveShop joins the two again. Saving
 * applies the same isFree that the two uniqueness endpoints offer beforehand, so their answers
 * agree.
 */
import {
  type Eshop,
  type EshopRecord,
  type EshopRow,
  type EshopSender,
  NO_SENDER,
  SHOP_TYPES,
} from '@/features/shopOrders/marketplace/types'
import { filled } from '@/foundation/core/http/sent'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'

type StoredShop = Eshop & EshopSender & { id: number }

const PATH = '/admin/ecommerce/eshop'

/**
 * Gives the row or refuses, so callers use the result without a check of their own.
 */
export const readShop = (db: Database, id: number) =>
  db.get<StoredShop>('SELECT * FROM eshops WHERE id = ?', id) ?? refuse('网店不存在')

/**
 * The five address fields are named one by one; whatever else the row holds, its id included,
 * falls to eshopVO.
 */
function toRecord({ sender, company, telphone, zipCode, address, ...eshopVO }: StoredShop) {
  const eshopSendAddressVO = { sender, company, telphone, zipCode, address }
  return { eshopVO, eshopSendAddressVO } satisfies EshopRecord
}

/** Marketplaces take neither spaces nor marks in the texts of a parcel. */
export function checkPlain(...texts: string[]): void {
  // Digits, Latin letters and Chinese characters pass, and so does an empty text, so address
  // fields may stay blank. A hyphen is enough to be refused: '0571-88001234' fails, '057188001234'
  // passes.
  if (texts.some((text) => /[^0-9A-Za-z\u4e00-\u9fa5]/.test(text))) {
    refuse('不支持输入表情符号或特殊符号')
  }
}

/**
 * An empty value counts as free, so several shops may go without an account. The shop's own id is
 * excepted, or saving it under its present name would be refused. IS NOT also holds against NULL,
 * where <> would match no row and hide a duplicate of a new shop.
 */
const isFree = (db: Database, column: 'name' | 'account', value: string, id?: number) =>
  !value || !db.get(`SELECT 1 FROM eshops WHERE ${column} = ? AND id IS NOT ?`, value, id)

function saveShop({ db, input }: Call) {
  const { eshopVO: sent, eshopSendAddressVO } = input.jsonWith<Partial<EshopRecord>>(
    {
      eshopVO: {
        id: 'number',
        name: 'text',
        shopType: 'text',
        account: 'text',
        accountId: 'number',
        storehouseId: 'number',
        deliveryCompanyId: 'number',
        inUse: 'number',
        isAutoTrans: 'number',
        synCustomerRemark: 'number',
        synSallerRemark: 'number',
      },
      eshopSendAddressVO: {
        sender: 'text',
        company: 'text',
        telphone: 'text',
        zipCode: 'text',
        address: 'text',
      },
    },
    'eshopVO',
  )
  const { id, name, shopType } = sent ?? {}
  const account = sent?.account ?? ''
  // Fills in the address fields that were not sent, as checkPlain tests each as a text.
  const { sender, company, telphone, zipCode, address } = filled(NO_SENDER, eshopSendAddressVO)
  if (!name) return refuse('请输入网店名称')
  if (!SHOP_TYPES.some(({ value }) => value === shopType)) refuse('请选择网店类型')
  checkPlain(name, sender, company, telphone, zipCode, address)
  if (!isFree(db, 'name', name, id)) refuse('网店名称已存在，请输入其他名称')
  if (!isFree(db, 'account', account, id)) refuse('账号已存在，请输入其它账号')
  // The whole row is written, also on an update: a flag that was not sent becomes 0, and an id
  // that is missing or 0 becomes null.
  const row = {
    name,
    shopType,
    account,
    sender,
    company,
    telphone,
    zipCode,
    address,
    accountId: sent?.accountId || null,
    storehouseId: sent?.storehouseId || null,
    deliveryCompanyId: sent?.deliveryCompanyId || null,
    inUse: sent?.inUse ? 1 : 0,
    isAutoTrans: sent?.isAutoTrans ? 1 : 0,
    synCustomerRemark: sent?.synCustomerRemark ? 1 : 0,
    synSallerRemark: sent?.synSallerRemark ? 1 : 0,
  }
  // Reading the shop first refuses an id that does not exist, before anything is updated.
  if (id) db.update('eshops', readShop(db, id).id, row)
  // Without an id the insert happens here, after all the checks. The answer is read back from the
  // table, so it shows what was stored.
  return ok(toRecord(readShop(db, id || db.insert('eshops', row))))
}

export const shopEndpoints = [
  endpoint(`${PATH}/eshopListJSON.ac`, (call) =>
    readPage<EshopRow>(
      call,
      'SELECT id, name, shopType, account, inUse FROM eshops ORDER BY id',
      {},
    ),
  ),
  endpoint(`${PATH}/allEshopListJSON.ac`, ({ db }) =>
    db.all<Pick<EshopRow, 'id' | 'name'>>('SELECT id, name FROM eshops ORDER BY id'),
  ),
  endpoint(`${PATH}/eshopGet.ac`, ({ db, input }) =>
    ok(toRecord(readShop(db, input.requiredNumber('id')))),
  ),
  endpoint(`${PATH}/eshopIsUnique.ac`, ({ db, input }) => ({
    isValid: isFree(db, 'name', input.text('newName'), input.number('eshopId')),
  })),
  endpoint(`${PATH}/accountIsUnique.ac`, ({ db, input }) => ({
    isValid: isFree(db, 'account', input.text('account'), input.number('eshopId')),
  })),
  endpoint(`${PATH}/eshopSaveOrUpdate.ac`, saveShop),
  endpoint(`${PATH}/eshopDelete.ac`, ({ db, input }) => {
    // A shop that does not exist is refused as such, and not as one that has orders.
    const { id } = readShop(db, input.requiredNumber('id'))
    return db.deleteUnlessUsed('eshops', 'id', id) ? ok() : refuse('该网店已有订单')
  }),
]
