import { shallowReactive } from 'vue'
import { domainConfig, type ServerBases } from './domains'

/** The company's settings by key. The area that reads a setting declares it here by merging. */
export interface CompanyConfigData {}

export interface ServerConfigRecord extends ServerBases {
  /** The back end in use, and the base of every relative path. */
  currentServer: string
  /** The session, as the back end's replies named it. It outlives a sign-out. */
  headerConfig: Record<string, string>
  /** Milliseconds. */
  httpTimeout: number
  pricePrecision: number
  quantityPrecision: number
  currencySymbol: string
  printLineByteSize: number
  companyConfigData: CompanyConfigData
  innerAppVersion: string
  androidChannel: string
  appScheme: string
}

/** Addresses, number formats and configuration documents. Members are replaced, not changed. */
export const ServerConfig = shallowReactive<ServerConfigRecord>({
  ...domainConfig,
  currentServer: domainConfig.webServer,
  headerConfig: {},
  httpTimeout: 20_000,
  pricePrecision: 2,
  quantityPrecision: 2,
  currencySymbol: '¥',
  printLineByteSize: 48,
  companyConfigData: {},
  innerAppVersion: '5.31.0',
  androidChannel: '',
  appScheme: 'corvio',
})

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
