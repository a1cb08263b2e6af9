/*
 * Builds the state that the editor starts with. The draft comes from stored goods, from a copy of
 * them or from the opening parameters; the last two are also given codes. Client categories and
 * custom attributes load at the same time and may be missing, while a failure to load stored goods
 * fails the whole editor.
 */
import { setting } from '@/domain/company/settings'
import { getClientItems } from '../api/clientItems'
import { unlessFailed } from '@/foundation/core/http'
import { createStepLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { deepCopy } from '@/foundation/core/collections/records'
import { reportFailure } from '@/foundation/platform'
import { getCustomAttributes } from '../api/goods'
import { generateGoodsSn } from '../api/codes'
import { copyOfDraft } from '../rules/draft/draftOfStored'
import { type GoodsDraft, newGoodsDraft } from '../rules/draft/goodsDraft'
import { MAIN_UNIT } from '../rules/unitChain'
import {
  findUnevenPrices,
  type PriceKind,
  type ValuesByUnit,
  withBarCode,
} from '../rules/unitPrices'
import type { GoodEditParams } from '../additions'
import { generateBarCodes, generateSkuNumbers, generateSpuBarCode } from './codes/generateCodes'
import { wasOpenSingle, wasSkuSysAttrEnable } from './devicePreferences'
import type { GoodsEditor } from './editor'
import { loadStoredDraft } from './loadStoredDraft'
import { startsOnSale } from './selling/onSaleDefault'

function prefilledDraft({ good, barCode, goodsSn = '' }: GoodEditParams): GoodsDraft {
  const draft = newGoodsDraft()
  draft.good.name = good?.goodName ?? ''
  draft.good.specs = good?.spec ?? ''
  draft.single.goodsSn = goodsSn
  // The barcode of a passed record wins over a bare `barCode`; with neither, the main unit gets an
  // empty one.
  draft.single.units = withBarCode({}, MAIN_UNIT, good?.barcode ?? barCode ?? '')
  draft.single.wechatShopOnsaleStatus = startsOnSale() ? 1 : 0
  draft.isOpenSingle = wasOpenSingle.value
  draft.skuSysAttrEnable = wasSkuSysAttrEnable.value
  return draft
}

/** Codes are a help, not a need: without them the fields stay empty. */
async function giveCodes(draft: GoodsDraft): Promise<void> {
  async function numberSingle() {
    // A number that was passed in is kept, and no request is made for it.
    if (draft.single.goodsSn || !setting('goodsSngennerator.enable')) return
    // The barcode may arrive meanwhile, and `draft.single` is another record then.
    const goodsSn = await generateGoodsSn()
    // Read `draft.single` again after the wait: a reference taken before it could point to a
    // record that `generateBarCodes` has replaced, and the number would be lost.
    draft.single.goodsSn = goodsSn
  }
  async function giveBarCodes() {
    // The order matters: `generateSpuBarCode` steps past the barcodes that the SKUs hold, so these
    // must be filled in first.
    await generateBarCodes(draft)
    if (draft.multSpecIsOpen) await generateSpuBarCode(draft)
  }
  const numbering = draft.multSpecIsOpen ? generateSkuNumbers(draft) : numberSingle()
  // Each step catches its own failure, so a failed number does not hold back the barcodes, and the
  // editor opens either way.
  await Promise.all([numbering, giveBarCodes()].map((step) => step.catch(reportFailure)))
}

async function loadDraft(params: GoodEditParams): Promise<Pick<GoodsEditor, 'draft' | 'stored'>> {
  const stored = params.id || params.spuId ? await loadStoredDraft(params) : undefined
  // The draft is edited in place. Without the copy, `stored` would change along with it, and
  // unsaved edits could no longer be told from the stored state.
  if (stored && !params.isCopyAdd) return { draft: deepCopy(stored), stored }
  const draft = stored ? copyOfDraft(stored) : prefilledDraft(params)
  await giveCodes(draft)
  // A copy is returned without `stored`, so the rest of the editor treats it as new goods.
  return { draft }
}

/** Asked for with the first price: to compare those of hundreds of SKUs would delay the editor. */
function unevenPricesOf({ single, selectedSpecList, unitList, ...draft }: GoodsDraft) {
  // SKUs are compared one by one only where they have prices of their own; otherwise the prices of
  // `single` stand for all.
  const holders = draft.multSpecIsOpen && draft.isOpenSingle ? selectedSpecList : [single]
  // These are references, not copies. Code that changes a price has to assign a new `units`
  // object, or the later comparison would see edited prices instead of those at opening.
  const asOpened = holders.map(({ units }) => units)
  // The unit rows are copied, so edits to them before the first call do not affect the result.
  const rows = unitList.map((row) => ({ ...row }))
  const find = (units: ValuesByUnit) => findUnevenPrices(units, rows, ServerConfig.pricePrecision)
  let uneven: Set<PriceKind> | undefined
  // An empty set is kept as well, so the comparison runs once at most.
  return () => (uneven ??= new Set(asOpened.flatMap(find)))
}

export async function loadEditor(params: GoodEditParams): Promise<GoodsEditor> {
  const [drafts, clientItems, attrList] = await Promise.all([
    loadDraft(params),
    // Without them the categories' prices stay as they are, until she asks for those.
    unlessFailed(getClientItems({ priceEnable: true })),
    getCustomAttributes().catch((error: unknown) => void reportFailure(error)),
  ])
  const goodEditLogKey = `goodEdit_${Date.now()}`
  const isCopyAdd = params.isCopyAdd ?? false
  return {
    ...drafts,
    isCopyAdd,
    clientItems,
    attrList: attrList ?? [],
    unevenPrices: unevenPricesOf(drafts.draft),
    logStep: createStepLog(goodEditLogKey),
  }
}
