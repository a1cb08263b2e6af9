/*
 * Runs the list from which a sender is picked, searched by keyword and loaded by page. An entry
 * holds just an id and a text, so choosing or editing first reads the whole sender; if none is
 * found, a toast is shown and nothing else happens. A chosen or newly added sender goes to
 * `answer`. The default is loaded apart from the list, and again after an edit or a change of
 * default.
 */
import { ref } from 'vue'
import type { DeliverySender } from '@/domain/documents/delivery/types'
import {
  defineWindow,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { showMenu, usePagedList } from '@/foundation/widgets'
import {
  deleteSender,
  getDefaultSender,
  getSender,
  getSenderOptions,
  type SenderOption,
  setDefaultSender,
} from '../senderApi'

const openSenderWindow = defineWindow(() => import('./SenderWindow.vue'))
const tell = (message: string) => showAlert(message, { button: '确认' })

async function readSender({ val }: SenderOption) {
  const sender = await whileHere(getSender(val))
  if (!sender) toastShow('获取发件信息出错')
  return sender
}

export function useSenderPicker(answer: (sender: DeliverySender) => void) {
  const keyword = ref('')
  const list = usePagedList({
    query: () => keyword.value,
    load: getSenderOptions,
    key: ({ val }) => val,
  })
  const defaultSender = useLoad(getDefaultSender)
  // Until the default has loaded, or if there is none, the id is undefined and no entry counts as
  // default.
  const isDefault = ({ val }: SenderOption) => val === defaultSender.data.value?.id

  async function choose(entry: SenderOption) {
    const sender = await readSender(entry)
    if (sender) answer(sender)
  }

  async function add() {
    const sender = await openSenderWindow()
    if (sender) answer(sender)
    else await list.reload()
  }

  async function edit(entry: SenderOption) {
    const sender = await readSender(entry)
    if (!sender) return
    await openSenderWindow({ sender, wasDefault: isDefault(entry) })
    // Both are read again, since the text of the entry and the choice of default may have changed
    // in the window.
    await Promise.all([list.reload(), defaultSender.reload()])
  }

  async function makeDefault({ val }: SenderOption) {
    await tell((await withSpinner(setDefaultSender(val))) ? '设置成功' : '设置失败')
    await defaultSender.reload()
  }

  async function remove({ val }: SenderOption) {
    if (!(await showConfirm('确认删除该发件信息？', { danger: true }))) return
    const isGone = await withSpinner(deleteSender(val))
    await tell(isGone ? '删除成功' : '删除失败，不能删除已被使用的发件信息！')
    // A refused deletion has removed no entry, so the list is left as it is.
    if (isGone) await list.refresh()
  }

  const manage = (tap: Event, entry: SenderOption) =>
    showMenu(tap, [
      { text: '编辑', icon: 'edit', run: () => edit(entry) },
      !isDefault(entry) && { text: '设为默认', icon: 'star-o', run: () => makeDefault(entry) },
      { text: '删除', icon: 'delete-o', danger: true, run: () => remove(entry) },
    ])

  return { keyword, list, isDefault, choose, add, manage }
}
