import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { ReturnAddress } from '../settingsTypes'

const PATH = '/admin/shop/wechat/memberOrdersAfterSalesAddress'

export const NO_ADDRESS: ReturnAddress = {
  ...{ id: '', sellerRecipientName: '', sellerCellphone: '' },
  ...{ sellerRecipientProvincesId: '', sellerRecipientCityId: '', sellerRecipientCountyId: '' },
  ...{ sellerRecipientArea: '', sellerToPoint: '', optimisticLockVersion: 1 },
}

/** Nothing until the company has saved one. */
export async function getReturnAddress(): Promise<ReturnAddress | undefined> {
  const reply = await diraServices.post<Envelope<Sent<ReturnAddress> | null>>(`${PATH}/get.ac`)
  const sent = accepted(reply)
  return sent ? filled(NO_ADDRESS, sent) : undefined
}

export const saveReturnAddress = async (address: ReturnAddress) =>
  accepted(await diraServices.post<Envelope>(`${PATH}/saveOrUpdate.ac`, address))

export const deleteReturnAddress = async (id: number | '') =>
  accepted(await diraServices.post<Envelope>(`${PATH}/delete.ac?id=${id}`), '删除失败')
