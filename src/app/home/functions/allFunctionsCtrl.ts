import { computed, ref } from 'vue'
import { filled } from '@/foundation/core/http/sent'
import { AppContext } from '@/foundation/core/appContext'
import { toastShow, useSave, useScreen } from '@/foundation/platform'
import { onHandleTap } from '@/foundation/session/functionTaps'
import { Menu, type MenuKey } from '@/foundation/session/menu'
import { permittedFunctions } from '../../tabs/offeredFunctions'
import { saveShortcuts } from '../api'
import { currentShortcuts, mayBeShortcut } from '../main/useShortcuts'

/** Every function, to open or, while editing, to move into and out of home's shortcuts. */
export function useAllFunctions() {
  const { saving, run } = useSave()
  const getCheckMenus = () => currentShortcuts('editorFallback') ?? []
  const checkMenus = ref(getCheckMenus())
  const isEditing = ref(false)
  const edit = () => (isEditing.value = true)

  /** What was not saved is dropped. */
  function finishSelected() {
    isEditing.value = false
    checkMenus.value = getCheckMenus()
  }
  useScreen().endOnBack(() => isEditing.value, finishSelected)

  function tap(key: MenuKey) {
    if (!isEditing.value) return onHandleTap(Menu[key])
    const others = checkMenus.value.filter((each) => each !== key)
    checkMenus.value = checkMenus.value.includes(key) ? others : [...others, key]
  }

  function move(from: number, to: number) {
    checkMenus.value.splice(to, 0, ...checkMenus.value.splice(from, 1))
  }

  const saveConf = () =>
    run(async () => {
      const mobileHomeCfg = checkMenus.value.map((key) => Menu[key].hashValue).join()
      const stored = await saveShortcuts(mobileHomeCfg)
      const { mainUserConfig } = AppContext
      if (mainUserConfig)
        AppContext.mainUserConfig = filled({ ...mainUserConfig, mobileHomeCfg }, stored)
      finishSelected()
      toastShow('操作成功，返回继续使用。', { duration: 'short' })
    })

  const others = computed(() =>
    permittedFunctions().filter(
      (key) => !checkMenus.value.includes(key) && (!isEditing.value || mayBeShortcut(key)),
    ),
  )

  return { checkMenus, others, isEditing, saving, edit, finishSelected, tap, move, saveConf }
}
