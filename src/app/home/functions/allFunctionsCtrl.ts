/*
 * Keeps a draft of the shortcuts in `checkMenus`, which taps and moves change only while editing.
 * Saving sends the draft, writes it into `AppContext` and ends the editing; leaving without saving
 * reads the old list back from there. The draft is replaced and not altered in place, since a
 * `shallowRef` notices nothing else.
 */
import { computed, ref, shallowRef } from 'vue'
import { filled } from '@/foundation/core/http/sent'
import { AppContext } from '@/foundation/core/appContext'
import { toastShow, useSave, useScreen } from '@/foundation/platform'
import { onHandleTap } from '@/foundation/session/functionTaps'
import type { AppFunction } from '@/foundation/session/menu'
import { permittedFunctions } from '../../tabs/offeredFunctions'
import { saveShortcuts } from '../api'
import { currentShortcuts, hiddenShortcuts, mayBeShortcut } from '../main/useShortcuts'

/** Every function, to open or, while editing, to move into and out of home's shortcuts. */
export function useAllFunctions() {
  const { saving, run } = useSave()
  const getCheckMenus = () => currentShortcuts('editorFallback') ?? []
  const checkMenus = shallowRef(getCheckMenus())
  const isEditing = ref(false)
  const edit = () => (isEditing.value = true)

  /** What was not saved is dropped. */
  function finishSelected() {
    isEditing.value = false
    checkMenus.value = getCheckMenus()
  }
  useScreen().endOnBack(() => isEditing.value, finishSelected)

  function tap(tapped: AppFunction) {
    if (!isEditing.value) return onHandleTap(tapped)
    const others = checkMenus.value.filter((one) => one !== tapped)
    checkMenus.value = checkMenus.value.includes(tapped) ? others : [...others, tapped]
  }

  function move(from: number, to: number) {
    const moved = [...checkMenus.value]
    // The inner `splice` runs first, so `to` is the final position: moving 0 to 2 in a, b, c, d
    // gives b, c, a, d.
    moved.splice(to, 0, ...moved.splice(from, 1))
    checkMenus.value = moved
  }

  const saveConf = () =>
    run(async () => {
      // Shortcuts that a setting hides are not in the draft. Without adding them here, saving
      // would delete them.
      const mobileHomeCfg = [...checkMenus.value, ...hiddenShortcuts()]
        .map(({ hashValue }) => hashValue)
        .join()
      const stored = await saveShortcuts(mobileHomeCfg)
      const { mainUserConfig } = AppContext
      // Must come before `finishSelected`, which reads the draft anew from `AppContext`.
      if (mainUserConfig)
        AppContext.mainUserConfig = filled({ ...mainUserConfig, mobileHomeCfg }, stored)
      finishSelected()
      toastShow('操作成功，返回继续使用。', { duration: 'short' })
    })

  const others = computed(() =>
    permittedFunctions().filter(
      (one) => !checkMenus.value.includes(one) && (!isEditing.value || mayBeShortcut(one)),
    ),
  )

  return { checkMenus, others, isEditing, saving, edit, finishSelected, tap, move, saveConf }
}
