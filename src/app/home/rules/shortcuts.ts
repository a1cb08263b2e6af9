import type { MenuKey } from '@/foundation/session/menu'
import type { Sent } from '@/foundation/core/http/sent'
import type { MerchantCertificate } from '@/foundation/session/types'

const SHIFTS = '82'
const TRAIN_ACCOUNTING = '83'

interface ShiftSettings {
  /** The company works with shifts and delivery runs. */
  shiftAndTrainAccounting: boolean
  /** This user settles delivery runs. */
  trainAccountingMenu: boolean
}

/** The user's own list. It holds hash values, or in an older form the keys themselves. */
export function storedShortcuts<Key extends string>(
  mobileHomeCfg: string,
  menu: readonly { key: Key; hashValue: string }[],
  { shiftAndTrainAccounting, trainAccountingMenu }: ShiftSettings,
): Key[] {
  const isUsable = (element: string) =>
    (element !== SHIFTS || shiftAndTrainAccounting) &&
    (element !== TRAIN_ACCOUNTING || (shiftAndTrainAccounting && trainAccountingMenu))

  const keys: Key[] = []
  for (const element of mobileHomeCfg
    .split(',')
    .map((text) => text.trim())
    .filter(isUsable)) {
    const entry = menu.find(
      ({ key, hashValue }) => (hashValue === element || key === element) && !keys.includes(key),
    )
    if (entry) keys.push(entry.key)
  }
  return keys
}

// prettier-ignore
const DEFAULTS = {
  fallback: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'WECHATSELFORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD', 'WECHATPLATFORM'],
  editorFallback: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD', 'WECHATPLATFORM'],
  certificateBase: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD'],
  wholesale: ['PURCHASEORDER', 'CLIENTMGMT', 'CLIENTMACC', 'SALEREPORT', 'STORESTOCKSEARCH', 'MARKETINGCENTER', 'WECHATPLATFORM'],
  otherIndustries: ['GOODMGMT', 'PURCHASEORDER', 'CLIENTMGMT', 'SALEREPORT', 'STORESTOCKSEARCH', 'MARKETINGCENTER', 'WECHATPLATFORM'],
} satisfies Record<string, MenuKey[]>

const RETAIL = 2

/** By industry attribute, for a phone that has not yet seen the company's certificate. */
const DEFAULT_CUSTOMFUNCTION: { list: { value: number; functionArr: MenuKey[] }[] } = {
  list: [{ value: RETAIL, functionArr: ['WHOLESALEORDER', ...DEFAULTS.otherIndustries] }],
}

/** Companies made after this moment are not led to the official account. */
const OFFICIAL_ACCOUNT_UNTIL = new Date(2023, 7, 12).getTime()

const forCompanyOf = (createTime = 0, keys: MenuKey[]) =>
  keys.filter((key) => key !== 'WECHATPLATFORM' || createTime <= OFFICIAL_ACCOUNT_UNTIL)

export function industryDefaults(
  industryAttributeType: number | null | undefined,
  createTime: number | undefined,
  fallback: 'fallback' | 'editorFallback' = 'fallback',
) {
  const industry = DEFAULT_CUSTOMFUNCTION.list.find(({ value }) => value === industryAttributeType)
  return forCompanyOf(createTime, industry?.functionArr ?? DEFAULTS[fallback])
}

export function certificateDefaults(
  certificate: Sent<Pick<MerchantCertificate, 'industry' | 'industryAttribute'>> | undefined,
  createTime?: number,
): MenuKey[] {
  if (!certificate?.industry || !certificate.industryAttribute) return DEFAULTS.certificateBase
  const isWholesale = certificate.industryAttribute.includes('批发')
  return forCompanyOf(createTime, isWholesale ? DEFAULTS.wholesale : DEFAULTS.otherIndustries)
}
