import { go, showAlert } from '@/foundation/platform'
import type { EditorMode, LabelTemplate } from '../types'

declare module '@/foundation/platform/events' {
  interface AppEvents {
    /** This template was chosen or saved, and is for the setting screen to show. */
    printForPackeLabelTemplate: LabelTemplate
    printForPackeLabelTemplateDeleted: LabelTemplate
  }
}

export function openPackageEditor(type: EditorMode, printTemplate?: LabelTemplate) {
  if (type === 'edit' && printTemplate?.cid === 0) {
    return showAlert('默认模板不允许编辑！', { title: '温馨提示', button: '我知道了' })
  }
  return go('eventmenu.printForPackeLabelEdit', { type, printTemplate })
}
