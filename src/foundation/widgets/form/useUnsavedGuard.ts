import { computed, getCurrentScope, inject, ref } from 'vue'
import { mayGiveUp, showConfirm, useScreen } from '@/foundation/platform'
import { useWindow, windowKey } from '@/foundation/platform/windows/windows'

/**
 * Asks before a screen or a window is left with `edited` changed. What it gives at set-up counts
 * as saved; call `markSaved` after loading a record into it, and after saving.
 */
export function useUnsavedGuard(
  edited: () => unknown,
  message = '修改的内容还未保存，确定离开吗？',
  buttons: readonly [stay: string, leave: string] = ['继续编辑', '放弃修改'],
) {
  const saved = ref(JSON.stringify(edited()))
  const isDirty = computed(() => JSON.stringify(edited()) !== saved.value)

  const form = getCurrentScope()

  async function mayLeave(): Promise<boolean> {
    if (!isDirty.value) return true
    const isGivenUp = showConfirm(message, { buttons, danger: true })
    mayGiveUp(form, isGivenUp)
    return isGivenUp
  }

  if (inject(windowKey, undefined)) useWindow().beforeDismiss(mayLeave)
  else useScreen().beforeLeave(mayLeave)

  return { isDirty, markSaved: () => void (saved.value = JSON.stringify(edited())) }
}
