/*
 * Gathers the rows of the page under their titles. `parameterGroups` calls the row makers with the
 * present values, then turns the record into a list and drops the false entries. Its caller runs
 * it inside a computed, so an edit that alters a condition also alters the rows.
 */
import { openWatermarkSettings } from '../../watermark/openWatermarkSettings'
import * as goods from './goods'
import * as money from './money'
import type { Page, Row, Rows } from './row'
import * as selling from './selling'

/**
 * Depends on no value of the page, so one object serves every build.
 */
const WATERMARK: Row = {
  kind: 'link',
  label: '图片水印设置',
  note: '可设置图片水印的样式和位置，分享商品图片、发布商品云相册动态或上架商品到Brindle微商城时，若启用水印，将按照此设置显示水印',
  open: () => openWatermarkSettings({}),
}

/** The cards of the page from top to bottom, with the rows that the present values call for. */
export function parameterGroups(page: Page): { title: string; rows: Row[] }[] {
  // The order of the keys is the order of the cards. This holds for titles that are not whole
  // numbers, which JavaScript would move to the front.
  const groups: Record<string, Rows> = {
    开单客户: selling.orderClientRows(page),
    商城与相册: selling.shopAccessRows(page),
    单据与收银: selling.tradeRows(page),
    库存预警: goods.stockWarningRows(page),
    开单辅助: selling.orderHelpRows(page),
    商品: goods.goodsRows(page),
    销售抹零: selling.wipeZeroRows(page, 'sale'),
    采购抹零: selling.wipeZeroRows(page, 'purchase'),
    采购价: selling.purchasePriceRows(page),
    规格与出入库: goods.storeOutRows(page),
    退货与销售员: selling.returnRows(page),
    电子秤: goods.scaleRows(page),
    成本: goods.costRows(page),
    欠款与账期: money.creditRows(page),
    售价: money.priceRows(page),
    客户在线付款: money.onlineAccountRows(page),
    小数位: money.precisionRows(page),
    在线收款: money.onlinePaymentRows(page),
    水印: [WATERMARK],
    开单规则: selling.orderRuleRows(page),
    图片: selling.pictureRows(page),
    序列号与批次: goods.trackingRows(page),
    其他: [...money.writeOffRows(page), ...selling.customPictureRows(page)],
  }
  // Only `false` is filtered out: a condition yielding 0 or undefined would slip through as a row.
  return Object.entries(groups).map(([title, rows]) => ({
    title,
    rows: rows.filter((row) => row !== false),
  }))
}
