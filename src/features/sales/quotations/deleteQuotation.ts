/*
 * Deletes a quotation once the user has confirmed it, and tells the caller whether to move on.
 */
import { markStale, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { deleteQuotation } from './api'

/** Asks first, and answers whether the quotation is gone. */
export async function deleteQuotationItem(priceOrderSn: string): Promise<boolean> {
  const question = { title: '删除提示', buttons: ['取消', '确认'], danger: true } as const
  if (!(await showConfirm('确认删除该报价单？', question))) return false
  // Documents are marked stale after a failure too. The error still reaches the caller, skipping
  // the toast and the true below.
  await withSpinner(deleteQuotation(priceOrderSn)).finally(() => markStale('documents'))
  toastShow('删除成功', { duration: 'short' })
  return true
}
