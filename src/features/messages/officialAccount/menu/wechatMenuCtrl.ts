/*
 * Edits the menu of the official account in a local copy and publishes it as a whole. Changes go
 * through the editor window into the copy and set `notSave`, which guards the way out of the
 * screen. Publishing reads the menu once more and merges three versions: the one stored now, the
 * one opened and the one edited. After a success the flag is cleared and the menu is loaded again,
 * which also replaces the edited copy.
 */
import { computed, ref, watch } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import { setLog } from '@/foundation/core/log'
import {
  defineWindow,
  keepBoth,
  showAlert,
  showChoice,
  showConfirm,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { getTreeMenus, saveMenus } from '../api'
import type { AccountMenuItem } from '../types'
import { withoutKeys, withOwnContent } from './menuItems'

const openEditor = defineWindow(() => import('./MenuItemWindow.vue'))

/** What WeChat takes. */
export const MOST_BUTTONS = 3
export const MOST_ENTRIES = 5

/**
 * All three versions in the merge pass through here, so their event keys are null alike and never
 * count as a difference.
 */
const asOne = (menu: readonly AccountMenuItem[] = []) => ({ items: withoutKeys(menu) })

const UNPUBLISHED =
  '您已修改公众号菜单，未发布到微信公众平台，如未发布，将无法同步修改至公众号，是否确认返回？'

export function useWechatMenu() {
  const screen = useScreen()
  const stored = useLoad(getTreeMenus)
  const opened = computed(() => asOne(stored.data.value))
  const menu = ref<AccountMenuItem[]>([])
  const notSave = ref(false)
  // The copy keeps edits out of `stored.data`, which must stay as it was opened to serve the
  // merge.
  watch(stored.data, (items) => (menu.value = deepCopy(items ?? [])))
  const { saving, run } = useSave()

  screen.beforeLeave(async () => !notSave.value || showConfirm(UNPUBLISHED, { title: '注意' }))

  /** Edits a copy, which then takes the item's place in `list`, or its end. */
  async function editMenu(list: AccountMenuItem[], item?: AccountMenuItem, isEntry = false) {
    const answer = await openEditor({ item: item ?? { name: '', type: 'click' }, isEntry })
    if (!answer) return false
    // Worked out after the window has closed, from the list as it is then. An item at index 1 is
    // replaced there, or just cut out on 'removed'; without an item the place is the length, so
    // the answer is appended.
    const place = item ? list.indexOf(item) : list.length
    list.splice(place, 1, ...(answer === 'removed' ? [] : [answer]))
    notSave.value = true
    return true
  }

  const editButton = (item?: AccountMenuItem) => editMenu(menu.value, item)

  /** A button that opens entries does nothing else any more. */
  async function editEntry(button: AccountMenuItem, entry?: AccountMenuItem) {
    const isFirst = !button.children?.length
    const question = '添加子菜单后，一级菜单的内容将被清除。确定添加子菜单？'
    if (isFirst && !(await showConfirm(question))) return
    // The entries are edited in a list of their own, so the button stays untouched if the editor
    // is left without an answer.
    const entries = [...(button.children ?? [])]
    if (!(await editMenu(entries, entry, true))) return
    // For the first entry the empty content sets the button's type, link, message and page to
    // null. Once the last entry has been removed, the next one counts as the first again.
    Object.assign(button, isFirst ? withOwnContent(button, {}) : {}, { children: entries })
  }

  const publish = () =>
    run(async () => {
      setLog(screen.name, 'save_menus', '点击【发布菜单】')
      // It is published as one, and a colleague may have changed it since it was opened.
      const now = await whileHere(getTreeMenus())
      const { items } = await keepBoth(asOne(now), opened.value, asOne(menu.value))
      const refusal = await withSpinner(saveMenus(items))
      // Any text in the answer is a refusal. `notSave` then stays set and the edits remain.
      if (refusal) {
        const isTutorial = (await showChoice(refusal, ['查看教程', '确定'])) === 1
        return isTutorial ? openHelpDocument('HELP_WECHATPLATFORM_MENU') : undefined
      }
      notSave.value = false
      await withSpinner(stored.reload())
      return showAlert('公众号菜单修改后的样式，预计5分钟后在公众号显示')
    })

  return { stored, menu, notSave, editButton, editEntry, saving, publish }
}
