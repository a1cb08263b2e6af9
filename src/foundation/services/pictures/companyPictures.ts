import { shallowReactive } from 'vue'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { remembered } from '@/foundation/core/remembered'
import { pluginProxy, quietly } from '@/foundation/plugins'
import { base64OfBlob } from '@/foundation/plugins/base64'

/** The maker's pictures for the industries, by name. */
export const industryInfo = shallowReactive<{ imgList: Record<string, string> }>({ imgList: {} })

export async function getImgUrlList(): Promise<void> {
  if (Object.keys(industryInfo.imgList).length > 0) return
  const document = await getDmsDocument<{ imgList?: { name: string; imgUrl: string }[] }>(
    'industryPictures',
  ).catch(() => undefined)
  const entries = document?.imgList?.map(({ name, imgUrl }) => [name, imgUrl])
  industryInfo.imgList = Object.fromEntries(entries ?? [])
}

const companyLogo = remembered('companyLogoBase64', { for: 'device' })

/** Keeps the company's logo on the device, for what is drawn without a network. */
export async function getImageBase64String(logoUrl: string): Promise<void> {
  const logo = await quietly(pluginProxy.files.read(logoUrl))
  companyLogo.value = logo ? await base64OfBlob(logo) : ''
}
