/*
 * Reads and saves the two barcode rules, `spu` and `sku`, as one pair, and starts the adding of
 * codes that are lacking. Reading turns both rules into the form that is edited, where factoryCode
 * and startCode are text. Saving takes that same pair and turns empty codes into null, so a pair
 * that was read can be edited and handed back as it is.
 */
import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { NEVER_SAVED_RULE } from '../rules/barcodeRules'
import type { BarcodeConfig, BarcodeRules } from '../types/barcodeRules'

/** The back end may give the codes as numbers. */
function asEdited(sent?: Sent<BarcodeConfig> | null) {
  const noCodes = { factoryCode: '', startCode: '' }
  // The spread makes a fresh object, so the assignment below leaves the shared NEVER_SAVED_RULE as
  // it was.
  const rule = sent ? filled<BarcodeConfig>(noCodes, sent) : { ...NEVER_SAVED_RULE, ...noCodes }
  return Object.assign(rule, {
    factoryCode: String(rule.factoryCode),
    startCode: String(rule.startCode),
  })
}

/**
 * Empty text goes out as null, while "0" is kept because it is text with a character in it.
 * createTime is null whatever the rule held.
 */
const asSent = (rule: BarcodeConfig) => ({
  ...rule,
  factoryCode: rule.factoryCode || null,
  startCode: rule.startCode || null,
  createTime: null,
})

export async function getBarcodeRules() {
  // Without an object in the reply both rules are undefined, and asEdited gives each its starting
  // values.
  const { spuBarcodeConfigVO, skuBarcodeConfigVO } =
    accepted(
      await diraServices.post<Envelope<BarcodeRules>>(
        '/admin/system/barcodeconfig/spuSkuBarcodeConfigGet.ac',
      ),
    ) ?? {}
  return {
    spu: asEdited(spuBarcodeConfigVO),
    sku: asEdited(skuBarcodeConfigVO),
  }
}

export type EditedRules = Awaited<ReturnType<typeof getBarcodeRules>>

export async function saveBarcodeRules({ spu, sku }: EditedRules, ticket: SaveTicket) {
  const rules = { spuBarcodeConfigVO: asSent(spu), skuBarcodeConfigVO: asSent(sku) }
  const path = '/admin/system/barcodeconfig/spuSkuBarcodeConfigSaveOrUpdate.ac'
  accepted(await diraServices.post<Envelope>(path, rules, { ticket }))
}

/** How many codes it gave, and how many were lacking before, where the reply tells. */
export async function autoAddBarcode(ticket: SaveTicket) {
  type Counts = { applyCount: number; totalCount: number }
  const path = '/admin/system/barcodeconfig/autoAddBarcode.ac'
  const counts = accepted(await diraServices.post<Envelope<Counts>>(path, undefined, { ticket }))
  const applyCount = counts?.applyCount ?? undefined
  // Given applyCount 5 alone, the total is 5 too. Given neither, the total is 0 while applyCount
  // stays undefined, so the two cases can be told apart.
  return { applyCount, totalCount: counts?.totalCount ?? applyCount ?? 0 }
}
