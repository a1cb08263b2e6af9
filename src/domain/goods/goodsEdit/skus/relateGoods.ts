/*
 * Ties a SKU of the draft to a goods item that is already stored, or unties it. The choice is made
 * on another screen, which reports back through `onRelated`; the SKU is then replaced in the draft
 * and missing codes are generated. Nothing is saved here.
 */
import { go, toastShow, withSpinner } from '@/foundation/platform'
import { type GoodsDraft, newSku, type SkuDraft } from '../../rules/draft/goodsDraft'
import { idsOf, relateToSku } from '../../rules/draft/skuMatrix'
import { withPricesOf } from '../../rules/unitPrices'
import { generateBarCodes, generateSkuNumbers } from '../codes/generateCodes'
import { loadStoredDraft } from '../loadStoredDraft'

function replaceSku(draft: GoodsDraft, next: SkuDraft): void {
  // Matches by spec values and not by object, so the replacement finds its place even if the list
  // was rebuilt meanwhile.
  draft.selectedSpecList = draft.selectedSpecList.map((sku) =>
    idsOf(sku) === idsOf(next) ? next : sku,
  )
}

/** The related goods keeps its prices, which a shared price would overwrite. */
function priceSkusApart(draft: GoodsDraft): void {
  if (draft.isOpenSingle) return
  draft.isOpenSingle = true
  for (const sku of draft.selectedSpecList)
    sku.units = withPricesOf(sku.units, draft.single.units, draft.unitList)
}

async function relate(draft: GoodsDraft, sku: SkuDraft, goodsId?: number): Promise<void> {
  if (goodsId === undefined) {
    if (!sku.isSpuSkuRelation) return
    // Untying starts the SKU afresh with the same spec values, so the id, number and prices of the
    // related goods do not linger.
    replaceSku(draft, newSku(sku.specValues))
    await generateSkuNumbers(draft)
  } else {
    const related = relateToSku(draft, sku, await loadStoredDraft({ id: goodsId }))
    // A string is the reason for a refusal. It is handled before anything in the draft is touched.
    if (typeof related === 'string') return toastShow(related)
    // Must come before the replacement: it writes the shared prices into every SKU in the list,
    // and would overwrite those of the related goods.
    priceSkusApart(draft)
    replaceSku(draft, related)
  }
  await generateBarCodes(draft)
}

/** Lets a stored goods item without specs become this SKU. Choosing none ends the relation. */
export async function relateGoods(draft: GoodsDraft, sku: SkuDraft): Promise<void> {
  const others = draft.selectedSpecList.filter((other) => other.id && other !== sku)
  await go('eventmenu.batchOperation', {
    isFromGoodRelated: true,
    goodsSn: sku.isSpuSkuRelation ? sku.goodsSn : '',
    relatedGoodsSnList: others.map((other) => other.goodsSn),
    onRelated: (goodsId?: number) => withSpinner(relate(draft, sku, goodsId)),
  })
}
