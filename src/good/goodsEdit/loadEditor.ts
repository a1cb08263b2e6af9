/*
 * Gathers what the goods editor needs to open. A stored item is fetched in full and either edited
 * as a deep copy beside the original, or turned into a copy without `stored`. With no ids, a new
 * draft is prefilled from the parameters. Copies and new drafts are then given codes, while client
 * categories and attributes load alongside.
 */
import { getClientItems } from '@/client/clientItemApi'
import { deepCopy } from '@/core/tools/records'
import { ServerConfig } from '@/core/serverConfig'
import { reportFailure } from '@/platform'
import { getCustomAttributes, getGoodsUnits, getSpuDetail, getUnitRelations } from '../api'
import { generateGoodsSn, getNextBarcode } from '../codesApi'
import { copyOfDraft, draftOfStored } from '../rules/draftOfStored'
import { type GoodsDraft, newGoodsDraft } from '../rules/goodsDraft'
import { MAIN_UNIT, toUnitRows } from '../rules/unitChain'
import { withBarCode } from '../rules/unitPrices'
import type { GoodEditParams } from '../screens'
import { generateBarCodes, generateSkuNumbers } from './codes/generateCodes'
import { wasSwitchedOn } from './devicePreferences'
import type { GoodsEditor } from './editor'
import { editorParts } from './editorParts'
import { startStepLog } from './stepLog'

/** All of it or nothing: a save would erase whatever had failed to load. */
export async function loadStoredDraft(goods: Pick<GoodEditParams, 'id' | 'spuId'>) {
  const detail = await getSpuDetail({ spuId: goods.spuId, goodsId: goods.id })
  // The relations need the `goodsSn` of the first unit, so the detail must arrive before the units
  // can be asked for.
  const { goodsId = 0, goodsSn = '' } = detail.spuQueryVO.unitList[0] ?? {}
  const [units, chain] = await Promise.all([getGoodsUnits(goodsId), getUnitRelations(goodsSn)])
  const draft = draftOfStored(detail, toUnitRows(units, chain))
  // The parts write into the draft, so it has to exist first; a part without `load` adds nothing.
  await Promise.all(editorParts.map((part) => part.load?.(draft)))
  return draft
}

function prefilledDraft({ good, barCode }: GoodEditParams): GoodsDraft {
  const draft = newGoodsDraft()
  draft.good.name = good?.goodName ?? ''
  draft.good.specs = good?.spec ?? ''
  draft.single.units = withBarCode({}, MAIN_UNIT, good?.barcode ?? barCode ?? '')
  draft.isOpenSingle = wasSwitchedOn('isOpenSinglePrice')
  draft.skuSysAttrEnable = wasSwitchedOn('isOpenSkuSysAttrEnable')
  return draft
}

/** Codes are a help, not a need: without them the fields stay empty. */
async function giveCodes(draft: GoodsDraft): Promise<void> {
  async function numberSingle() {
    if (!ServerConfig.companyConfigData.goodsSngenneratorOn) return
    draft.single.goodsSn = await generateGoodsSn()
  }
  async function codeSpu() {
    draft.spuBarCode = (await getNextBarcode('spu')) ?? ''
  }
  const steps = draft.multSpecIsOpen ? [generateSkuNumbers(draft), codeSpu()] : [numberSingle()]
  // Each step catches its own failure, so one that fails is reported while the others still fill
  // their fields.
  await Promise.all([...steps, generateBarCodes(draft)].map((step) => step.catch(reportFailure)))
}

async function loadDraft(params: GoodEditParams): Promise<Pick<GoodsEditor, 'draft' | 'stored'>> {
  const stored = params.id || params.spuId ? await loadStoredDraft(params) : undefined
  // The editor changes `draft` in place; the deep copy keeps `stored` as it was loaded.
  if (stored && !params.isCopyAdd) return { draft: deepCopy(stored), stored }
  const draft = stored ? copyOfDraft(stored) : prefilledDraft(params)
  await giveCodes(draft)
  return { draft }
}

export async function loadEditor(params: GoodEditParams): Promise<GoodsEditor> {
  // Only the attributes may fail: that is reported and gives an empty list. A failure of either
  // other load rejects the whole call.
  const [drafts, clientItems, attrList] = await Promise.all([
    loadDraft(params),
    getClientItems({ priceEnable: true }),
    getCustomAttributes().catch((error: unknown) => void reportFailure(error)),
  ])
  const isCopyAdd = params.isCopyAdd ?? false
  return {
    ...drafts,
    isCopyAdd,
    clientItems,
    attrList: attrList ?? [],
    isAutoGetPrice: true,
    logStep: startStepLog(),
  }
}
