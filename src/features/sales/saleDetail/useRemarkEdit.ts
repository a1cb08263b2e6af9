import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import { keepBoth, markStale, showPrompt, toastShow, useSave } from '@/foundation/platform'
import { getOrderRemark } from '../api'
import { saveOrderRemark } from '../saleList/api'
import type { OrderKind } from '../orderKinds'
import type { OrderDetail } from '../types'

const REMARK_LENGTH = 120

/** Gives the action that changes the remark. Whoever may see the order may do that. */
export function useRemarkEdit(
  kind: OrderKind,
  { ordersSn, order, change }: ShownDocument<OrderDetail>,
) {
  const { run } = useSave()

  const save = (opened: { remark: string }, typed: string) =>
    run(async () => {
      // A colleague may have written there since the order was read.
      const stored = (await getOrderRemark(ordersSn, kind.itemType)) ?? opened.remark
      change({ remark: stored })
      const { remark } = await keepBoth({ remark: stored }, opened, { remark: typed })
      await saveOrderRemark(kind, ordersSn, remark)
      change({ remark })
      toastShow('已成功修改单据备注！')
      markStale('documents')
      return true
    })

  return () => {
    const opened = { remark: order.value?.remark ?? '' }
    return showPrompt('修改备注', {
      defaultText: opened.remark,
      placeholder: '请输入备注信息',
      maxlength: REMARK_LENGTH,
      rows: 5,
      save: (typed) => save(opened, typed),
    })
  }
}
