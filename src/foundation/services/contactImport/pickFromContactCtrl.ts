import { computed, ref, shallowReactive } from 'vue'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import {
  liveStates,
  showAlert,
  showConfirm,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { findContacts, type PhoneContact } from '../contacts'
import { findContactImport } from './findContactImport'

export function usePickFromContact() {
  const { params, back, replaceByName } = useScreen<'eventmenu.pickFromContact'>()
  const kind = findContactImport(params.type)
  if (!kind) throw new Error('No room imports contacts as this type')
  const { listState, load } = kind
  const contacts = useLoad(async () => (await findContacts()) ?? [])
  const searchKey = ref('')
  const selectedItems = shallowReactive(new Set<PhoneContact>())
  const { saving, run } = useSave()

  const filterName = ({ name, mobile }: PhoneContact) =>
    name.includes(searchKey.value) || mobile.startsWith(searchKey.value)

  const found = computed(() =>
    (contacts.data.value ?? [])
      .map((contact, key) => ({ contact, key }))
      .filter(({ contact }) => filterName(contact)),
  )

  function selectContact(contact: PhoneContact) {
    if (!selectedItems.delete(contact)) selectedItems.add(contact)
  }

  async function importSelected(ticket: SaveTicket) {
    try {
      const create = await load()
      return await create([...selectedItems], ticket)
    } catch (error) {
      if (!(error instanceof RequestError) || error.kind !== 'refused') throw error
      await showAlert(error.message, { button: '确认' })
      searchKey.value = ''
      selectedItems.clear()
      return undefined
    }
  }

  async function save() {
    const question = `确认要从通讯录导入 ${selectedItems.size} 个联系人?`
    if (!(await showConfirm(question, { buttons: ['取消', '确认导入'] }))) return
    const count = await run(importSelected)
    if (count === undefined) return
    await showAlert(`成功导入 ${count} 名联系人`, { button: '确认' })
    const [cameFrom] = liveStates().slice(-2)
    await (cameFrom === listState ? back() : replaceByName(listState))
  }

  return { contacts, searchKey, found, selectedItems, selectContact, saving, save }
}
