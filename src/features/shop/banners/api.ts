/*
 * Reads, saves and deletes the banners of the shop, and uploads their pictures. Uploading stores
 * only the picture: its address has to be put into a banner and saved with the whole list before
 * the shop has it. Failures of loading, saving and deleting carry messages of their own.
 */
import {
  accepted,
  diraServices,
  RequestError,
  unlessFailed,
  type Envelope,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { UploadForm } from '@/foundation/services/pictures/types'
import { uploadOutsideLibrary } from '@/foundation/services/pictures/upload'
import type { ShopBanner } from '../settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

/** As it is stored: a save sends all of them back. */
export type StoredBanner = Sent<ShopBanner>

export async function getBanners(): Promise<StoredBanner[]> {
  const path = `${PATH}/getWechatShopMainImageInfo.ac`
  type Reply = Envelope<ShopBanner[]>
  const reply = await unlessFailed(diraServices.post<Reply>(path, undefined, { ignoreError: true }))
  // Nothing came back, which must not pass for a shop without banners: a save built on an empty
  // list would send only the new one. A reply that merely lacks a list does give [].
  if (!reply) throw new RequestError('refused', { message: '获取图片失败！' })
  return accepted(reply) ?? []
}

export async function saveBanners(banners: readonly StoredBanner[]): Promise<void> {
  const path = `${PATH}/saveWechatShopMainImageInfo.ac`
  accepted(await diraServices.post<Envelope>(path, banners), '保存失败！')
}

export async function deleteBanner(id: number): Promise<void> {
  const path = `${PATH}/deleteWechatShopMainImage.ac`
  accepted(await diraServices.post<Envelope>(path, String(id)), '删除图片失败！')
}

/**
 * The name goes into a query string, where an unencoded "&" would cut it short.
 */
const askForForm = (fileName: string) =>
  diraServices.fullPathHttpPost<Envelope<UploadForm>>(
    `${ServerConfig.cloudServer}/ths/zel/oss/getWechatShopBannerUploadUrl.ac?module=zsmBanner&extKey=&fileName=${encodeURIComponent(fileName)}`,
    undefined,
    { ignoreError: true },
  )

/** The stored picture's address, without a scheme. */
export async function uploadBanner(address: string): Promise<string | undefined> {
  const limits = { maxMegabytes: 4, tooLargeForStore: '不能上传超过2M的图片！' }
  return (
    (await uploadOutsideLibrary<{ url: string }>(address, askForForm, limits))?.url ?? undefined
  )
}
