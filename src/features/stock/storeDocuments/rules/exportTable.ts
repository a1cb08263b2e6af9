/*
 * Builds the columns and rows for exporting a store-out's lines; the two meet in their keys, so a
 * renamed column needs the same change in the rows. The rows carry price and amount in any case,
 * and only the columns decide whether these belong to the table.
 */
import type { TableColumn, TableRow } from '@/foundation/core/export/types'
import { product, toFixed } from '@/foundation/core/numbers/exact'
import type { StoreLine } from '../types'

const OUT_ORDER_TABLE_COLUMNS = {
  imgUrl: '图片',
  goodsSn: '货号',
  goodName: '商品名称',
  specs: '规格',
  barCode: '条码',
  unit: '单位',
  outNumber: '出库数量',
  truePrice: '单价',
  trueAmount: '金额',
  serialNoStr: '序列号',
  dtRemark: '备注',
}

/** `pricePlaces` is given where the company shows prices on its store-outs. */
export function getShowTableColumns(pricePlaces?: number): TableColumn[] {
  return Object.entries(OUT_ORDER_TABLE_COLUMNS).flatMap(([key, value]) => {
    if (key !== 'truePrice' && key !== 'trueAmount') return { key, value }
    // 0 is a valid number of places, hence the comparison with undefined.
    return pricePlaces === undefined ? [] : { key, value, places: pricePlaces }
  })
}

/** The amount is that of what was stored out, not the order line's. */
export function getExportExcelData(lines: readonly StoreLine[], places: number): TableRow[] {
  // Lines with nothing stored are dropped, but negative quantities stay.
  return lines
    .filter(({ quantity }) => quantity !== 0)
    .map(({ goodsSn, name, specs, barCode, unit, dtRemark, quantity, imgUrl, ...line }) => {
      // The amount is multiplied from this already shortened price, so both agree: 0.333 at 2
      // places is 0.33, and 3 of them make 0.99.
      const truePrice = toFixed(line.truePrice, places)
      return {
        goodsSn,
        specs,
        barCode,
        unit,
        dtRemark,
        truePrice,
        goodName: name,
        imgUrl: imgUrl.includes('img/detailpic_no.png') ? '' : imgUrl,
        outNumber: quantity,
        trueAmount: toFixed(product(truePrice, quantity), places),
        serialNoStr: line.serialNos.map(({ serialNo }) => serialNo).join(','),
      }
    })
}
