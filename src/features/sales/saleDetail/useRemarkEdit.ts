import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import { REMARK_LENGTH } from '@/domain/documents/types'
import { keepBoth, markStale, showPrompt, toastShow, useSave } from '@/foundation/platform'
import { getOrderRemark } from '../api'
import { saveOrderRemark } from '../saleList/api'
import type { OrderKind } from '../orderKinds'
import type { OrderDetail } from '../types'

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
      rows: 5,
      // A field that takes no more would cut what is pasted, and leave a longer one as it is.
      check: ({ length }) =>
        length > REMARK_LENGTH ? `备注不能超过${REMARK_LENGTH}个字，现有${length}个字` : undefined,
      save: (typed) => save(opened, typed),
    })
  }
}
