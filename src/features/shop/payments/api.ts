/*
 * Exchanges the shop's payment settings, its transfer QR picture and the accounts of a store with
 * the back end. Reads are unwrapped by accepted and rid of rows that cannot be used. Saving the
 * settings and deleting the picture hand back the whole envelope instead, so the caller has to
 * look at statusCode.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { UploadForm } from '@/foundation/services/pictures/types'
import { uploadOutsideLibrary } from '@/foundation/services/pictures/upload'
import type { ShopPayConfig } from '../settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

interface QrPicture {
  url: string
}

export async function getPayConfig() {
  const reply = await diraServices.postEncode<
    Envelope<{ wechatShopPayConfigVO: ShopPayConfig; lstQrcodeTransferImg: QrPicture[] }>
  >(`${PATH}/getWechatShopPayConfig.ac`, {})
  const sent = accepted(reply)
  // Absent settings become an empty object, and pictures without a url are dropped: of the urls
  // 'a' and '' only the first stays. An empty list therefore means that there is no picture to
  // show.
  return {
    /** As it is stored: a save sends it back whole. */
    config: sent?.wechatShopPayConfigVO ?? {},
    imgList: (sent?.lstQrcodeTransferImg ?? []).flatMap(({ url }) => (url ? [{ url }] : [])),
  }
}

export const savePayConfig = (config: Sent<ShopPayConfig>) =>
  diraServices.post<Envelope>(`${PATH}/saveWechatShopPayConfig.ac`, config)

export const deleteQrPicture = () => diraServices.post<Envelope>(`${PATH}/delQrcodeTransferImg.ac`)

/**
 * Passed to uploadOutsideLibrary, which gets the upload form for a file name through it.
 */
const askForForm = (fileName: string) =>
  diraServices.post<Envelope<UploadForm>>(
    '/admin/file/img/getWechatShopQrcodeTransferAlbumUploadUrl.ac',
    undefined,
    { params: { module: 'wechatShopQrcodeTransferAlbum', fileName }, ignoreError: true },
  )

/** The picture counts at once, without a save. */
export const uploadQrPicture = (address: string) =>
  uploadOutsideLibrary<QrPicture>(address, askForForm, {
    maxMegabytes: 4,
    tooLargeForStore: '不能上传超过4M的图片！',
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
  const reply = await diraServices.post<Envelope<PayAccount[]>>(path, undefined, {
    params: { showDisable: 1, storeId },
  })
  // An account without an id could not be stored as a choice and is left out, while id 0 would
  // stay. A null text becomes '', and a null status becomes undefined.
  return (accepted(reply) ?? []).flatMap(({ id, text, storeId, status }) =>
    id == null ? [] : { id, text: text ?? '', storeId, status: status ?? undefined },
  )
}
