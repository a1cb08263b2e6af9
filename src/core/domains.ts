// The one place where server addresses are set. Each is absolute and has no "/" at its end.

/** The stand-in back end answers at the address from which it served the app. */
const standIn = location.origin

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

export const domainConfig = import.meta.env.DEV ? DevDomainConfig : ProdDomainConfig

/** The remote log service. While this is empty, nothing is logged. */
export const logServer: string = import.meta.env.VITE_LOG_SERVER ?? ''
