/*
 * Lets the user tick contacts of the phone and import them as clients. The contacts are loaded
 * once into `contacts`, `found` narrows them by the search key, and the ticks live in a set of
 * their own, so a contact stays ticked while a search hides it. Saving asks first, then sends all
 * ticked contacts in one request and leaves for the client list.
 */
import { computed, ref, shallowReactive } from 'vue'
import { findContacts, type PhoneContact } from '@/foundation/services'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import {
  back,
  liveStates,
  replace,
  showAlert,
  showConfirm,
  useLoad,
  useSave,
} from '@/foundation/platform'
import { createClients, getUserTerms } from '../api'

const CLIENT_LIST = 'eventmenu.clientList'

export function usePickFromContact() {
  // No answer from findContacts counts as an empty phone book.
  const contacts = useLoad(async () => (await findContacts()) ?? [])
  const searchKey = ref('')
  const selectedItems = shallowReactive(new Set<PhoneContact>())
  const { saving, run } = useSave()

  // A name matches anywhere, a number from its start: "138" finds 13800000000, "000" does not. An
  // empty key matches all.
  const filterName = ({ name, mobile }: PhoneContact) =>
    name.includes(searchKey.value) || mobile.startsWith(searchKey.value)

  // `key` is the place in the full list, taken before filtering, so a contact keeps its key while
  // the search changes.
  const found = computed(() =>
    (contacts.data.value ?? [])
      .map((contact, key) => ({ contact, key }))
      .filter(({ contact }) => filterName(contact)),
  )

  // delete answers false when the contact was not in the set, and then it is added. The set
  // compares by identity, so pass the object from `contacts`, not a copy.
  function selectContact(contact: PhoneContact) {
    if (!selectedItems.delete(contact)) selectedItems.add(contact)
  }

  async function importSelected(ticket: SaveTicket) {
    const userId = AppContext.mainUserInfo?.id
    const { storeId } = await getUserTerms(userId)
    const terms = { discount: 100, showOrder: 100, userId, storeId }
    const clients = [...selectedItems].map(({ name, mobile }) => ({
      ...terms,
      clientName: name,
      cellphone: mobile,
    }))
    try {
      return await createClients(clients, ticket)
    } catch (error) {
      // A refusal is shown here and clears search and ticks; undefined then tells `save` to stay
      // on the screen. Other errors go on to `run`.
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
    // Takes the next to last live state. If that is the client list, going back avoids opening it
    // a second time.
    const [cameFrom] = liveStates().slice(-2)
    await (cameFrom === CLIENT_LIST ? back() : replace(CLIENT_LIST))
  }

  return { contacts, searchKey, found, selectedItems, selectContact, saving, save }
}
