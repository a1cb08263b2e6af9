import { device } from '../device'
import { type RequestOptions, sendRequest, withQuery } from '../http'
import { isDevelopment, ServerConfig, type CommonConfig, type HelpDocument } from '../serverConfig'
import { DMS_FILES } from './dmsFiles'

// The maker publishes these documents, and changes them without a release of the app.
// Reading one tells the user nothing when it fails.

/** The time in the address keeps every cache on the way from answering with an old copy. */
export function readDocument<Document>(
  address: string,
  options?: Pick<RequestOptions, 'withoutSession'>,
): Promise<Document> {
  return sendRequest({
    ...options,
    method: 'GET',
    address: withQuery(address, { random: Date.now() }),
    timeout: ServerConfig.httpTimeout,
  })
}

/** The reader of a document names its shape. */
export function getDmsDocument<Document>(
  name: keyof typeof DMS_FILES,
  options?: Pick<RequestOptions, 'withoutSession'>,
): Promise<Document> {
  const [production, development] = DMS_FILES[name]
  const file = isDevelopment() ? development : production
  return readDocument(`${ServerConfig.cdnServer}/dms/prod/${file}.json`, options)
}

/** The back ends of real accounts and of the demonstration account both lead to the product site. */
export function productSite(): string {
  if (isDevelopment()) return ServerConfig.cvoServer
  return ServerConfig.currentServer.replace('/zel', '').replace('ex.', 'cvo.').replace('web.', '')
}

export function getCommonConfigs(): Promise<CommonConfig> {
  const path =
    device.platform === 'android'
      ? '/download/data/commonConfig_android.json'
      : '/download/data/commonConfig.json'
  return readDocument(productSite() + path)
}

/** When parts of the app came out, in milliseconds. */
export function getPartAppVersion(): Promise<{
  distributionUserVersion?: { IOSUpdateTime?: number; androidUpdateTime?: number }
}> {
  return readDocument(`${productSite()}/download/data/partAppVersion.json`)
}

export async function getHelpDocumentUrlList(): Promise<HelpDocument[]> {
  const table = await readDocument<{ helpDocumentUrlList?: HelpDocument[] }>(
    `${ServerConfig.cvoServer}/download/data/helpDocumentList.json`,
  )
  return Array.isArray(table.helpDocumentUrlList) ? table.helpDocumentUrlList : []
}

/** The file's name carries the version of the app since which it holds. */
export function getPrintConfigs<Document>(): Promise<Document> {
  return readDocument(
    isDevelopment()
      ? `${productSite()}/download/data/printConfigs_v5_25_0.json`
      : `${ServerConfig.cdnServer}/res/business/download/zel/data/printConfigs_v5_25_0.json`,
  )
}
