/*
 * Decides which shortcuts a user sees on home. A stored list is resolved against the menu by
 * storedShortcuts. The two default functions instead return plain keys, chosen by industry type or
 * by certificate from the shared DEFAULTS table. Lists that may hold the official account pass
 * through forCompanyOf, which takes it out for companies created after the limit.
 */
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
export function storedShortcuts<Entry extends { key: string; hashValue: string }>(
  mobileHomeCfg: string,
  menu: readonly Entry[],
  { shiftAndTrainAccounting, trainAccountingMenu }: ShiftSettings,
): Entry[] {
  // Shifts need the company setting; settling runs needs that and the user's own. With only the
  // latter, '82,83' yields nothing.
  const isUsable = (element: string) =>
    (element !== SHIFTS || shiftAndTrainAccounting) &&
    (element !== TRAIN_ACCOUNTING || (shiftAndTrainAccounting && trainAccountingMenu))

  const shortcuts: Entry[] = []
  // The result follows the order of the stored list, not of the menu. An empty text splits into
  // one empty element, which matches no entry that has a key and a hash value.
  for (const element of mobileHomeCfg
    .split(',')
    .map((text) => text.trim())
    .filter(isUsable)) {
    // Entries already taken are passed over, so two that share a hash value are both reached by
    // repeating it: with GOODS and TWIN on 1, '1,1,1' gives GOODS, then TWIN, then nothing.
    const entry = menu.find(
      (one) => (one.hashValue === element || one.key === element) && !shortcuts.includes(one),
    )
    if (entry) shortcuts.push(entry)
  }
  return shortcuts
}

// prettier-ignore
const DEFAULTS = {
  fallback: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'WECHATSELFORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD', 'WECHATPLATFORM'],
  editorFallback: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD', 'WECHATPLATFORM'],
  certificateBase: ['GOODMGMT', 'PURCHASEORDER', 'WHOLESALEORDER', 'STORESTOCKSEARCH', 'CLIENTMGMT', 'OPERATEDETAIL', 'FLASHSALE', 'INTELLIGENTCARD'],
  wholesale: ['PURCHASEORDER', 'CLIENTMGMT', 'CLIENTMACC', 'SALEREPORT', 'STORESTOCKSEARCH', 'MARKETINGCENTER', 'WECHATPLATFORM'],
  otherIndustries: ['GOODMGMT', 'PURCHASEORDER', 'CLIENTMGMT', 'SALEREPORT', 'STORESTOCKSEARCH', 'MARKETINGCENTER', 'WECHATPLATFORM'],
}

const RETAIL = 2

/** By industry attribute, for a phone that has not yet seen the company's certificate. */
const DEFAULT_CUSTOMFUNCTION: { list: { value: number; functionArr: string[] }[] } = {
  list: [{ value: RETAIL, functionArr: ['WHOLESALEORDER', ...DEFAULTS.otherIndustries] }],
}

/** Companies made after this moment are not led to the official account. */
const OFFICIAL_ACCOUNT_UNTIL = new Date(2023, 7, 12).getTime()

/**
 * The limit itself still counts as older. A missing creation time becomes 0 and therefore keeps
 * the official account.
 */
const forCompanyOf = (createTime = 0, keys: string[]) =>
  keys.filter((key) => key !== 'WECHATPLATFORM' || createTime <= OFFICIAL_ACCOUNT_UNTIL)

export function industryDefaults(
  industryAttributeType: number | null | undefined,
  createTime: number | undefined,
  fallback: 'fallback' | 'editorFallback' = 'fallback',
) {
  // An attribute type that is null, undefined or not in the list finds nothing, and the named
  // fallback list is used.
  const industry = DEFAULT_CUSTOMFUNCTION.list.find(({ value }) => value === industryAttributeType)
  return forCompanyOf(createTime, industry?.functionArr ?? DEFAULTS[fallback])
}

export function certificateDefaults(
  certificate: Sent<Pick<MerchantCertificate, 'industry' | 'industryAttribute'>> | undefined,
  createTime?: number,
): string[] {
  // This list lacks the official account, so it needs no look at the creation time. It is the
  // shared array itself, which callers must not change.
  if (!certificate?.industry || !certificate.industryAttribute) return DEFAULTS.certificateBase
  // A mixed '批发兼零售' contains the word too and counts as wholesale.
  const isWholesale = certificate.industryAttribute.includes('批发')
  return forCompanyOf(createTime, isWholesale ? DEFAULTS.wholesale : DEFAULTS.otherIndustries)
}
