/*
 * Deletes a label template once the user has confirmed it, then marks the template lists stale so
 * that screens listening for that load them again.
 */
import { checkRight, markStale, showConfirm, toastShow, withSpinner } from '@/foundation/platform'
import { deleteLabelTemplate } from './api'
import type { LabelTemplate } from './types'

/** Answers whether the template is gone. */
export async function deleteTemplate({ id, cid }: LabelTemplate): Promise<boolean> {
  if (cid === 0) toastShow('系统模板不支持删除！')
  // Settled before the question, so that nobody confirms a deletion that would then be refused.
  if (!id || cid === 0 || !checkRight('printTemplateEdit')) return false
  const options = { buttons: ['取消', '确定删除'], danger: true } as const
  if (!(await showConfirm('模板删除后不可恢复，是否确认删除？', options))) return false
  await withSpinner(deleteLabelTemplate(id))
  markStale('labelTemplates')
  toastShow('删除成功！', { duration: 'short' })
  return true
}
