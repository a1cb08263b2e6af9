import { downPictureQualityList } from '@/foundation/core/constants/pictureQuality'
import { isOnHost, pictureHosts } from '@/foundation/core/domains'
import { ServerConfig } from '@/foundation/core/serverConfig'
import placeholder from './placeholder.svg'
import {
  handleDynamicWatermark,
  searchCurrentWartermarkStatus,
  watermark,
  WatermarkUse,
  type WatermarkGoods,
} from './watermark'

export const PLACEHOLDER_PICTURE: string = placeholder

/** A picture that came as text: the cloud sends some as a data URL, and some without its heading. */
export const sentPicture = (base64: string) =>
  base64.startsWith('data:') ? base64 : `data:image/png;base64,${base64}`

interface WatermarkOptions {
  /** One of `WatermarkUse`. */
  setting?: string
  goods?: WatermarkGoods
  noWatermark?: boolean
}

const takesStyles = (url: string) =>
  isOnHost('ownPictureDomain', url) && !isOnHost('videoHost', url)

/** The address with the watermark, or nothing when there is none to draw. */
function marked(url: string, { setting, goods, noWatermark }: WatermarkOptions, use: string) {
  if (noWatermark || !searchCurrentWartermarkStatus(setting ?? use)) return undefined
  const query = handleDynamicWatermark(goods)
  return query ? `${url}?${query}` : undefined
}

const withSpelledStyle = (markedUrl: string, style: string) =>
  [markedUrl, watermark.styleNameMap[style]].filter(Boolean).join(',')

export function replacePictureUrlDomain(url: string): string {
  const { formerThumbHost, formerCdnHost } = pictureHosts
  const moved = (address: string, from: string, to: string) =>
    from ? address.replace(from, to) : address
  const onImgServer = moved(url, formerThumbHost, ServerConfig.imgServer)
  return moved(onImgServer, formerCdnHost, ServerConfig.cdnServer)
}

/** The address for a cell of a list, `height` pixels high if given. */
export function getListPictureUrl(url?: string | null, height?: number): string {
  if (!url) return PLACEHOLDER_PICTURE
  const address = replacePictureUrlDomain(url)
  if (!takesStyles(address) || address.includes('@')) return address
  return height ? `${address}?x-oss-process=image/resize,h_${height}` : `${address}@!goodalbum`
}

export function getWaterMarkPhoto(url: string, options: WatermarkOptions = {}): string {
  return marked(url, options, WatermarkUse.show) ?? url
}

/** The address to show in a style. A thumbnail never carries the watermark. */
export function getAlbummType(url?: string | null, style?: string, options: WatermarkOptions = {}) {
  if (!url) return PLACEHOLDER_PICTURE
  const markedUrl = marked(url, options, WatermarkUse.show)
  if (!style || !takesStyles(url)) return markedUrl ?? url
  const canSpell = style !== 'albumsmall' && watermark.styleNameMap[style]
  return markedUrl && canSpell ? withSpelledStyle(markedUrl, style) : `${url}@!${style}`
}

const DOWNLOAD_STYLES: Record<number, string> = {
  [downPictureQualityList.compression]: 'albumxlarge',
  [downPictureQualityList.highDefinition]: 'sharePic',
}

/** The address to download in the quality that the user has chosen. */
export function downPictureQuality(url: string, options: WatermarkOptions = {}): string {
  const quality = ServerConfig.businessConfigValue.downPictureQuality
  const style = DOWNLOAD_STYLES[Number(quality) || downPictureQualityList.compression]
  const markedUrl = marked(url, options, WatermarkUse.download)
  if (!style) return markedUrl ?? url
  return markedUrl ? withSpelledStyle(markedUrl, style) : `${url}@!${style}`
}

const PURPOSE_STYLES: Record<string, string> = { download: 'downloadHDPic', share: 'sharePic' }

/** The address for a purpose: "download", "share", or the name of a style. */
export function getCompressPicture(
  link: string,
  type = 'download',
  options: WatermarkOptions = {},
) {
  const style = PURPOSE_STYLES[type] ?? type
  // The links of a set of pictures end in "?" and their number.
  const url = link.split('?').length > 2 ? link.slice(0, -2) : link
  const { setting = WatermarkUse.share, noWatermark } = options

  if (noWatermark || !searchCurrentWartermarkStatus(setting)) {
    // One that spells out its processing, such as the watermark of a download, takes no style more.
    const isStyled = url.includes('@') || url.includes('x-oss-process=')
    return takesStyles(url) && !isStyled ? `${url}@!${style}` : url
  }
  const bare = url.replace(/\?.*/, '')
  if (bare.includes('x-oss-process=image/watermark')) return withSpelledStyle(bare, style)
  return bare.includes('@') ? bare : (marked(bare, options, setting) ?? bare)
}
