/*
 * Turns a loaded goods detail into the label and text rows of the facts list. The data comes
 * complete from loadGoodsDetail, so nothing is fetched here; taps lead on to the full category
 * list or to the AI assistant.
 */
import type { GoodsDetail } from './loadGoodsDetail'
import { setAliLog } from '@/foundation/core/log'
import { shelfLife } from '@/foundation/core/time/shelfLife'
import { go, showAlert } from '@/foundation/platform'
import { verifyAiAssistant } from '@/foundation/services/aiAssistantGate'
import type { Detail } from '@/foundation/widgets'
import { unitLine } from '../rules/skuFacts'
import type { GoodsVO } from '../types'

function showCategories(names: string[]) {
  setAliLog('good-scan-nav', 'goods-category-click')
  return showAlert(names.join('、'), { title: '所属分类' })
}

/**
 * The assistant page takes the goods as one JSON string, with id and name renamed to goodsId and
 * goodsName.
 */
const writeSellPoint = ({ id: goodsId, name: goodsName, goodsSn }: GoodsVO) =>
  go('eventmenu.aiAssistant', {
    tabId: 5,
    goods: JSON.stringify({ goodsId, goodsName, goodsSn }),
  })

/** What else is known of a SKU. The rows that say nothing are not shown. */
export function goodsFacts({ sku, storageLocations, names }: GoodsDetail): Detail[] {
  const { goodsVO: goods, goodsExtraVO: extra, goodsUnitList: units } = sku
  // One row for each unit. The unit's name is added only when there are several, as in "条码（箱）".
  const barCodes = units.map(({ unitName, barCode }) => ({
    label: units.length > 1 ? `条码（${unitName}）` : '条码',
    text: barCode,
  }))
  // A truthy answer from the gate takes away both the invitation to write and the tap.
  const mayWrite = !verifyAiAssistant()
  // A missing or zero weight is passed on without its "kg", so no "undefinedkg" can appear; 2.5
  // becomes "2.5kg".
  return [
    { label: '单位', text: unitLine(units) },
    ...barCodes,
    { label: '规格', text: goods.specs },
    { label: '品牌', text: names.brand },
    {
      label: '分类',
      text: names.categories[0],
      // The row has room for the first category only, and the tap lists them all.
      onTap: () => showCategories(names.categories),
    },
    { label: '库位', text: storageLocations },
    { label: '库存下限', text: goods.warnNumberLow },
    { label: '库存上限', text: goods.warnNumberTop },
    { label: '保质期', text: shelfLife(extra) },
    { label: '重量', text: goods.weight && `${goods.weight}kg` },
    { label: '产地', text: extra.originAddress },
    {
      label: '卖点',
      text: extra.sellPoint || (mayWrite ? '写一条' : ''),
      onTap: mayWrite ? () => writeSellPoint(goods) : undefined,
    },
    { label: '备注', text: goods.remark },
  ]
}
