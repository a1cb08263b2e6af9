import {
  accepted,
  diraServices,
  RequestError,
  unlessFailed,
  type Envelope,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { UploadForm } from '@/foundation/services/pictures/types'
import { uploadOutsideLibrary } from '@/foundation/services/pictures/upload'
import type { ShopBanner } from '../settingsTypes'

const PATH = '/admin/shop/wechat/wechatShop'

const BLANK: ShopBanner = {
  ...{ title: '', type: 'adv', typeValue: 'onlyShow' },
  ...{ showOrder: 0, createTime: 0, cid: 0, imageUrl: '' },
}

export async function getBanners(): Promise<ShopBanner[]> {
  const path = `${PATH}/getWechatShopMainImageInfo.ac`
  type Reply = Envelope<Sent<ShopBanner>[] | null>
  const reply = await unlessFailed(diraServices.post<Reply>(path, undefined, { ignoreError: true }))
  if (!reply) throw new RequestError('refused', { message: '获取图片失败！' })
  return (accepted(reply) ?? []).map((banner) => filled(BLANK, banner))
}

export async function saveBanners(banners: readonly ShopBanner[]): Promise<void> {
  const path = `${PATH}/saveWechatShopMainImageInfo.ac`
  accepted(await diraServices.post<Envelope>(path, banners), '保存失败！')
}

export async function deleteBanner(id: number | undefined): Promise<void> {
  const path = `${PATH}/deleteWechatShopMainImage.ac`
  accepted(await diraServices.post<Envelope>(path, String(id)), '删除图片失败！')
}

const askForForm = (fileName: string) =>
  diraServices.fullPathHttpPost<Envelope<UploadForm>>(
    `${ServerConfig.cloudServer}/ths/zel/oss/getWechatShopBannerUploadUrl.ac?module=zsmBanner&extKey=&fileName=${encodeURIComponent(fileName)}`,
    undefined,
    { ignoreError: true },
  )

/** The stored picture's address, without a scheme. */
export async function uploadBanner(address: string): Promise<string | undefined> {
  const limits = { maxMegabytes: 4, tooLargeForStore: '不能上传超过2M的图片！' }
  return (await uploadOutsideLibrary<{ url: string }>(address, askForForm, limits))?.url
}
