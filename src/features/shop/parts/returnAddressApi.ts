/*
 * Reads, saves and deletes the one address for returned goods, with the stored record combined
 * with blanks so that a form has its fields.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { ReturnAddress } from '../settingsTypes'

const PATH = '/admin/shop/wechat/memberOrdersAfterSalesAddress'

const BLANK: ReturnAddress = {
  id: '',
  sellerRecipientName: '',
  sellerCellphone: '',
  sellerRecipientProvincesId: '',
  sellerRecipientCityId: '',
  sellerRecipientCountyId: '',
  sellerRecipientArea: '',
  sellerToPoint: '',
}
/**
 * The empty id marks an address that was never stored: the form reads it to choose between adding
 * and updating, and to refuse a deletion.
 */
export const NO_ADDRESS: ReturnAddress = { ...BLANK, optimisticLockVersion: 1 }

/** Nothing until the company has saved one. */
export async function getReturnAddress(): Promise<ReturnAddress | undefined> {
  const reply = await diraServices.post<Envelope<ReturnAddress>>(`${PATH}/get.ac`)
  const sent = accepted(reply)
  return sent ? filled(BLANK, sent) : undefined
}

export const saveReturnAddress = async (address: ReturnAddress) =>
  accepted(await diraServices.post<Envelope>(`${PATH}/saveOrUpdate.ac`, address))

/**
 * The id may be '' because a blank address has that; the caller checks for it first.
 */
export const deleteReturnAddress = async (id: number | '') =>
  accepted(await diraServices.post<Envelope>(`${PATH}/delete.ac?id=${id}`), '删除失败')
