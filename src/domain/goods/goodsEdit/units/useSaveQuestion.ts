import { showChoice, useWindow } from '@/foundation/platform'

/** Going back after a change asks whether to save it. `save` closes the window if it succeeds. */
export function useSaveQuestion(question: string, isChanged: () => boolean, save: () => unknown) {
  useWindow().beforeDismiss(async () => {
    if (!isChanged()) return true
    const choice = await showChoice(question, ['取消保存', '保存'])
    if (choice === 2) await save()
    return choice === 1
  })
}
