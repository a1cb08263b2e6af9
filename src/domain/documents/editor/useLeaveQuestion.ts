import { showChoice, useScreen } from '@/foundation/platform'
import type { EditedDocument } from './types'
import type { SaveFlow } from './useSaveFlow'
import type { Unsaved } from './useUnsaved'

const [STAY, DISCARD] = ['继续开单', '不保存']

/** Unsaved work holds the user until `ask` has it saved or given up. During a save nothing is asked. */
export function useLeaveGuard(unsaved: Unsaved, save: SaveFlow, ask: () => Promise<void>) {
  useScreen().beforeLeave(async () => {
    if (unsaved.isUnsaved.value && !save.working.value) await ask()
    if (unsaved.isUnsaved.value) return false
    if (!save.working.value) await save.settleLastAttempt()
    return true
  })
}

/** Whoever leaves unsaved work stays, saves it as a draft or throws it away. */
export function useLeaveQuestion(
  { booked }: EditedDocument,
  unsaved: Unsaved,
  save: SaveFlow,
  draftText = '存为草稿',
) {
  useLeaveGuard(unsaved, save, async () => {
    const buttons = booked ? [STAY, DISCARD] : [STAY, draftText, DISCARD]
    const choice =
      buttons[(await showChoice('单据还未保存，确定离开吗？', buttons, { danger: true })) - 1]
    if (choice === DISCARD) unsaved.discard()
    if (choice === draftText) await save.saveDraft()
  })
}
