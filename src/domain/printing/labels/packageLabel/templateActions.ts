/*
 * Opens the package label editor, except that editing a template whose cid is 0 shows a notice
 * instead; copying one is let through.
 */
import { go, showAlert } from '@/foundation/platform'
import type { EditorMode, LabelTemplate } from '../types'

export function openPackageEditor(type: EditorMode, printTemplate?: LabelTemplate) {
  if (type === 'edit' && printTemplate?.cid === 0) {
    return showAlert('默认模板不允许编辑！', { title: '温馨提示', button: '我知道了' })
  }
  return go('eventmenu.printForPackeLabelEdit', { type, printTemplate })
}
