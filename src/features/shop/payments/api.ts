import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import type { UploadForm } from '@/foundation/services/pictures/types'
import { uploadOutsideLibrary } from '@/foundation/services/pictures/upload'
import type { ShopPayConfig } from '../settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

const BLANK: ShopPayConfig = {
  ...{ id: 0, codSwitch: 0, auditCodPaymentSwitch: 0, codPaymentTip: '' },
  ...{ alipaySwitch: 0, wxpaySwitch: 0, wechatQrcodeTransferSwitch: 0, balanceSwitch: 0 },
  ...{ codDefaultStorehouseId: null, codDefaultAccountId: null },
  ...{ wxpayDefaultStorehouseId: null, wxpayDefaultAccountId: null },
  ...{ wechatQrcodeDefaultStorehouseId: null, wechatQrcodeDefaultAccountId: null },
  ...{ balanceDefaultStorehouseId: null, balanceDefaultAccountId: null },
  lstStorePayConfig: [],
}

interface QrPicture {
  url: string
}

export async function getPayConfig() {
  const reply = await diraServices.postEncode<
    Envelope<Sent<{
      wechatShopPayConfigVO: ShopPayConfig
      lstQrcodeTransferImg: QrPicture[]
    }> | null>
  >(`${PATH}/getWechatShopPayConfig.ac`, {})
  const sent = accepted(reply)
  return {
    config: filled(BLANK, sent?.wechatShopPayConfigVO),
    imgList: (sent?.lstQrcodeTransferImg ?? []).flatMap(({ url }) => (url ? [{ url }] : [])),
  }
}

export const savePayConfig = (config: ShopPayConfig) =>
  diraServices.post<Envelope>(`${PATH}/saveWechatShopPayConfig.ac`, config)

export const deleteQrPicture = () => diraServices.post<Envelope>(`${PATH}/delQrcodeTransferImg.ac`)

const askForForm = (fileName: string) =>
  diraServices.post<Envelope<UploadForm>>(
    '/admin/file/img/getWechatShopQrcodeTransferAlbumUploadUrl.ac',
    undefined,
    { params: { module: 'wechatShopQrcodeTransferAlbum', fileName }, ignoreError: true },
  )

/** The picture counts at once, without a save. */
export const uploadQrPicture = (address: string) =>
  uploadOutsideLibrary<QrPicture>(address, askForForm, {
    ...{ maxMegabytes: 4, tooLargeForStore: '不能上传超过4M的图片！' },
  })

export interface PayAccount {
  id: number
  text: string
  storeId?: number | null
  /** 1 is enabled. */
  status?: number
}

/** Those of a store, with the disabled ones. */
export async function getStoreAccounts(storeId: number): Promise<PayAccount[]> {
  const path = '/admin/inner/finance/account/accountByStoreIdGet.ac'
  const reply = await diraServices.post<Envelope<PayAccount[] | null>>(path, undefined, {
    params: { showDisable: 1, storeId },
  })
  return accepted(reply) ?? []
}
