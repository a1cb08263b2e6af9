import { showChoice, useScreen } from '@/foundation/platform'
import type { EditedDocument } from './types'
import type { SaveFlow } from './useSaveFlow'
import type { Unsaved } from './useUnsaved'

const [STAY, SAVE_DRAFT, DISCARD] = ['继续开单', '存为草稿', '不保存']

/** Whoever leaves unsaved work stays, saves it as a draft or throws it away. */
export function useLeaveQuestion({ booked }: EditedDocument, unsaved: Unsaved, save: SaveFlow) {
  useScreen().beforeLeave(async () => {
    if (!unsaved.isUnsaved.value) return true
    if (save.working.value) return false
    const buttons = booked ? [STAY, DISCARD] : [STAY, SAVE_DRAFT, DISCARD]
    const choice =
      buttons[(await showChoice('单据还未保存，确定离开吗？', buttons, { danger: true })) - 1]
    if (choice === DISCARD) unsaved.close()
    if (choice === SAVE_DRAFT) await save.saveDraft()
    return !unsaved.isUnsaved.value
  })
}
