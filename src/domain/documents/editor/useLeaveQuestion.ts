import { showChoice, useScreen } from '@/foundation/platform'
import type { EditedDocument } from './types'
import type { SaveFlow } from './useSaveFlow'
import type { Unsaved } from './useUnsaved'

const [STAY, DISCARD] = ['继续开单', '不保存']

/** Whoever leaves unsaved work stays, saves it as a draft or throws it away. */
export function useLeaveQuestion(
  { booked }: EditedDocument,
  unsaved: Unsaved,
  save: SaveFlow,
  draftText = '存为草稿',
) {
  useScreen().beforeLeave(async () => {
    if (!unsaved.isUnsaved.value) return true
    if (save.working.value) return false
    const buttons = booked ? [STAY, DISCARD] : [STAY, draftText, DISCARD]
    const choice =
      buttons[(await showChoice('单据还未保存，确定离开吗？', buttons, { danger: true })) - 1]
    if (choice === DISCARD) unsaved.close()
    if (choice === draftText) await save.saveDraft()
    return !unsaved.isUnsaved.value
  })
}
