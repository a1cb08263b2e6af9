import { AppContext } from '@/foundation/core/appContext'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import {
  checkRight,
  findScreen,
  replaceByName,
  showAlert,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { validateOrderEdit } from '../api'
import { type OrderKind, SALE } from '../orderKinds'
import { hasRepeatedUnit } from '../rules/savedOrders'
import type { SaleEditParams } from '../room'
import { ORDER_STATE } from '@/domain/documents/types'
import type { GoodsOrder } from './useGoodsOrder'
import type { ShownOrder } from './useShownOrder'

export const hasEditor = (kind: OrderKind) => !!findScreen(kind.states.editor())

/** The editor takes the detail's place, so that a day of selling does not pile up in the history. */
export function useWaysToEditor({ kind, ordersSn, order }: ShownOrder, goods: GoodsOrder) {
  const { isShown } = useScreen()
  const openEditor = (of: OrderKind, params: SaleEditParams = {}) =>
    replaceByName(of.states.editor(), params)

  async function editOrder() {
    const saved = { ordersSn, orderIndustryType: SALE_ORDER_TYPE.DEFAULT.id }
    if (order.value?.state === ORDER_STATE.draft) return openEditor(kind, saved)
    if (AppContext.isRetailAttributeType) {
      return showAlert('开启零售界面后不允许改单，请至“行业功能配置”检查配置项')
    }
    if (!checkRight(kind.rights.edit)) return
    const { allowed, message = '' } = await withSpinner(validateOrderEdit(ordersSn))
    if (!isShown.value) return
    return allowed ? openEditor(kind, { ...saved, isOrderEdit: true }) : showAlert(message)
  }

  function copyForOrder() {
    if (!checkRight(SALE.rights.edit, { toast: '权限不足，请联系贵公司负责人进行授权！' })) return
    const goodsGroup = goods.groups.value.flatMap((group) => group.unitList)
    if (AppContext.isRetailAttributeType && hasRepeatedUnit(goodsGroup)) {
      return showAlert('当前单据存在多条相同单位的商品,不支持复制到零售界面')
    }
    return order.value && openEditor(SALE, { copyOrder: { order: order.value, goodsGroup } })
  }

  return { editOrder, copyForOrder, createNewOrder: () => openEditor(kind) }
}
