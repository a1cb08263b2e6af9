// The one place where server addresses are set. Each is absolute and has no "/" at its end.

/** The stand-in back end answers at the address from which it served the app. Node has none. */
const standIn = globalThis.location?.origin ?? ''

/** The build's settings. The stand-in shares some of the app's layouts, and is not built. */
const env: Partial<ImportMetaEnv> = import.meta.env ?? {}

const ProdDomainConfig = {
  webServer: `${standIn}/zel`,
  exServer: `${standIn}/ex/zel`,
  mgrServer: `${standIn}/zmc`,
  esServer: `${standIn}/zes`,
  cloudServer: `${standIn}/cloud`,
  cloudExServer: `${standIn}/ex/cloud`,
  cdnServer: `${standIn}/cdn`,
  imgServer: `${standIn}/img`,
  brdServer: `${standIn}/brd/zelCid`,
  zsmServer: `${standIn}/zsm`,
  cvoServer: `${standIn}/cvo`,
  webCvoServer: `${standIn}/cvo`,
  mmsServer: `${standIn}/mms`,
  shareServer: `${standIn}/share`,
  activityServer: `${standIn}/activity`,
  officialWebsite: `${standIn}/site`,
}

export type ServerBases = typeof ProdDomainConfig

/** `npm run dev` takes these. Name here what differs from production. */
const DevDomainConfig: ServerBases = { ...ProdDomainConfig }

export const domainConfig = env.DEV ? DevDomainConfig : ProdDomainConfig

/** Another way to the same back end, for those who reach the usual one badly. */
export interface ServerLine {
  lineEnName: string
  lineName: string
  configList: { configKey: keyof ServerBases; configValue: string }[]
}

/** The sign-in screen offers these lines, if there are any. The first is the usual one. */
export const prodDomainList: readonly ServerLine[] = []

/** The remote log service. While this is empty, nothing is logged. */
export const logServer: string = env.VITE_LOG_SERVER ?? ''

/** The chat robot that hears of errors, with its access token. While this is empty, it hears none. */
export const errorWebhook: string = env.VITE_ERROR_WEBHOOK ?? ''

/** The web map. Its service is not one of ours, and never sees the session. */
export const mapService = {
  host: String(env.VITE_MAP_HOST ?? `${standIn}/map`),
  key: String(env.VITE_MAP_KEY ?? ''),
  /** One address for each layer, with `{z}`, `{x}`, `{y}`, and `{tk}` for the key. */
  tiles: String(env.VITE_MAP_TILES ?? `${standIn}/map/tiles/{z}/{x}/{y}`).split(' '),
}

/** From where the phone's player takes the pictures of the shop's cloud cameras. */
export const cameraHost = String(env.VITE_CAMERA_HOST ?? '')

/** Parts of an address that tell whose picture it is. An empty one matches no address. */
export const pictureHosts = {
  /** The picture store, which understands style endings. */
  ownPictureDomain: '/img/store/',
  /** The video service. It lies inside the own domain, but takes no picture style. */
  videoHost: '/img/store/video/',
  /** Keeps a middle-sized copy of each of its pictures ready. */
  thumbnailHost: '/img/store/',
  /** Scheme and host under which older records still name `imgServer` and `cdnServer`. */
  formerThumbHost: '',
  formerCdnHost: '',
}

/** Where the older chat service stores its pictures, and where it makes thumbnails of them. */
export const formerPictures = {
  storage: String(env.VITE_CHAT_STORAGE_HOST ?? ''),
  processing: String(env.VITE_CHAT_PICTURE_HOST ?? ''),
}

export const isOnHost = (host: keyof typeof pictureHosts, url: string) =>
  pictureHosts[host] !== '' && url.includes(pictureHosts[host])
