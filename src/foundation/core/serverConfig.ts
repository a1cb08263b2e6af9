import { shallowReactive } from 'vue'
import { onSessionEnd } from './appContext'
import { domainConfig, type ServerBases } from './domains'

/** A setting as the back end keeps it, for a company or for a user. */
export interface ConfigItem {
  configKey?: string | null
  configValue?: string | null
  defaultValue?: string | null
}

/** The user's personal settings. The area that reads another one declares it here by merging. */
export interface BusinessConfig {
  /** A `value` of `DefaultPayments`. */
  defaultPaymentAPP?: number
  pictureQuality?: number
  downPictureQuality?: number
  /** 2 searches goods with the numeric keyboard. */
  defaultKeyBoard?: number
  /** A sale's line starts at what its client paid the last time. */
  defaultLastPrice?: number
  /** A price that this user lowers or raises ends the last prices above or below it. */
  lowerToClearLastPrice?: number
  higherToClearLastPrice?: number
  scanOrderSetQuantityPrice?: number
  /** Saved documents and reports show the goods' pictures. */
  showGoodsImg?: number
}

/** What the maker publishes for all users. Whoever reads another member declares it by merging. */
export interface CommonConfig {
  /** The descriptions of the devices that take card payments. */
  posDevice?: string[]
  /** The page that introduces the micro-shop. */
  goodsShareBdlLink?: string
  currencySymbolOptions?: { value: string | number; title: string }[]
}

export interface HelpDocument {
  key: string
  url: string
  /** 1 opens as a framed page, 2 in the system's browser, any other in the in-app browser. */
  type?: number
  /** The published table spells it so. */
  tittle?: string
}

/** What belongs to the signed-in company and user. All of it is dropped when the session ends. */
interface AccountConfig {
  pricePrecision: number
  quantityPrecision: number
  currencySymbol: string
  /** As stored. Screens read it through `setting`. */
  companyConfigData: Record<string, unknown>
  userConfigData: readonly ConfigItem[]
  businessConfigValue: Readonly<BusinessConfig>
}

const withoutAccount = (): AccountConfig => ({
  pricePrecision: 2,
  quantityPrecision: 2,
  currencySymbol: '¥',
  companyConfigData: {},
  userConfigData: [],
  businessConfigValue: {},
})

/** @public */
export interface ServerConfigRecord extends ServerBases, AccountConfig {
  /** The back end in use, and the base of every relative path. */
  currentServer: string
  /** The session, as the back end's replies named it. It outlives a sign-out. */
  headerConfig: Record<string, string>
  /** Milliseconds. */
  httpTimeout: number
  printLineByteSize: number
  commonConfig: CommonConfig
  helpDocumentListUrl: readonly HelpDocument[]
  innerAppVersion: string
  androidChannel: string
  appScheme: string
  /** Before the user's id in her push alias, and before the company's id in its tag. */
  jpushIdPrefix: string
  jpushCidPrefix: string
  /** Whether users are signed in to the customer chat, and the address of its socket. */
  timOptions: { isLogin: boolean; url: string }
  /** WeChat's name for the maker's own mini program. */
  publicMiniProgramKey: string
  /** Its app id, by which a link in the official account names it. */
  publicMiniProgramAppId: string
  /** The same of the mini program in which clients follow their shops. */
  TavrelserviceAssistant: string
}

/** Addresses, number formats and configuration documents. Members are replaced, not changed. */
export const ServerConfig = shallowReactive<ServerConfigRecord>({
  ...domainConfig,
  ...withoutAccount(),
  currentServer: domainConfig.webServer,
  headerConfig: {},
  httpTimeout: 20_000,
  printLineByteSize: 48,
  commonConfig: {},
  helpDocumentListUrl: [],
  innerAppVersion: '5.31.0',
  androidChannel: '',
  appScheme: 'corvio',
  jpushIdPrefix: 'zel_user_',
  jpushCidPrefix: 'zel_cid_',
  timOptions: { isLogin: true, url: String(import.meta.env?.VITE_CHAT_SOCKET ?? '') },
  publicMiniProgramKey: String(import.meta.env?.VITE_MINI_PROGRAM_KEY ?? 'gh_corvio'),
  publicMiniProgramAppId: String(import.meta.env?.VITE_MINI_PROGRAM_APP_ID ?? 'wxcorvio'),
  TavrelserviceAssistant: String(import.meta.env?.VITE_SERVICE_MINI_PROGRAM ?? 'gh_assistant'),
})

onSessionEnd(() => Object.assign(ServerConfig, withoutAccount()))

/** Makes `webServer` or `exServer` the back end in use, with the services that belong to it. */
export function selectServer(server: 'webServer' | 'exServer'): void {
  const address = ServerConfig[server]
  ServerConfig.currentServer = address
  ServerConfig.mgrServer = address.replace('/zel', '/zmc')
  ServerConfig.esServer = address.replace('/zel', '/zes')
}

/** Whether the demonstration account's back end is in use. */
export function isEX(): boolean {
  return ServerConfig.currentServer === ServerConfig.exServer
}

/** A development back end is told by its address. */
export const isDevelopment = () => ServerConfig.currentServer.includes('dev')
