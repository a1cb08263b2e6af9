import { getUnitsOf } from '@/domain/lines/goodsDetails'
import { CLIENT_PARTY } from '@/domain/lines/rules/policy'
import { AppContext } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { type Moves, showAlert, withSpinner } from '@/foundation/platform'
import { linesOfQuotation, quotationLineName, saleOfQuotation } from '../rules/quotations'
import type { Quotation } from './types'

/** Names the lines that nothing can be made of any more, as their goods lost that unit. */
export async function tellOfLostLines(
  { responsePriceOrderDts }: Quotation,
  kept: readonly { id: number }[],
): Promise<void> {
  const lost = responsePriceOrderDts.filter((line) => !kept.some(({ id }) => id === line.id))
  if (lost.length > 0)
    await showAlert(`以下商品或单位已停用，没有带入：${lost.map(quotationLineName).join('、')}`)
}

/** Opens a new sale at the quoted prices in place of the present screen. The quotation stays. */
export async function changeWholesaleOrder(
  quotation: Quotation,
  { replace }: Pick<Moves, 'replace'>,
): Promise<void> {
  const goods = quotation.responsePriceOrderDts.map(({ goodsId, goodsSn }) => ({
    goodId: goodsId,
    goodsSn,
    // The editor looks up where the goods lie.
    storageLocationName: '',
  }))
  const asker = { partyId: 0, source: { party: CLIENT_PARTY } }
  const units = await withSpinner(getUnitsOf(goods, asker))
  const goodsGroup = linesOfQuotation(
    quotation.responsePriceOrderDts,
    units,
    ServerConfig.pricePrecision,
  )
  await tellOfLostLines(quotation, goodsGroup)
  const copyOrder = saleOfQuotation(quotation, goodsGroup)
  await (AppContext.isRetailAttributeType
    ? replace('eventmenu.saleEditForRetail', { copyOrder })
    : replace('eventmenu.saleEdit', { copyOrder }))
}
