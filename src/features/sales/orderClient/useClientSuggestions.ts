import { ref, shallowRef, watch, type Ref } from 'vue'
import { plainCellphone } from '@/foundation/core/text/validation'
import { searchClients } from '@/features/clients/searchApi'
import type { SaleClient } from '../types'

const REST_MS = 200

/** The clients that match what is being typed, page by page. Without them a name still works. */
export function useClientSuggestions(typedName: Readonly<Ref<string | undefined>>) {
  const clients = shallowRef<SaleClient[]>([])
  const nextPage = shallowRef<number>()
  /** The latest search has failed: whoever is typed may be on file. */
  const hasFailed = ref(false)

  async function searchClientByInput(page: number) {
    const typed = typedName.value
    nextPage.value = undefined
    const searchKey = plainCellphone(typed?.trim() ?? '')
    const found = await searchClients(page, { searchKey }).catch((error: unknown) => {
      if (typed === typedName.value) hasFailed.value = true
      throw error
    })
    if (typed !== typedName.value) return
    hasFailed.value = false
    clients.value = page > 1 ? [...clients.value, ...found.rows] : found.rows
    nextPage.value = page < found.total ? page + 1 : undefined
  }

  watch(typedName, (typed, _before, onCleanup) => {
    if (typed?.trim()) {
      const timer = setTimeout(() => searchClientByInput(1), REST_MS)
      onCleanup(() => clearTimeout(timer))
    } else {
      clients.value = []
      nextPage.value = undefined
    }
  })

  const getMoreClient = () => nextPage.value && searchClientByInput(nextPage.value)

  /** The suggestion of that name, whatever the case of its letters. */
  const named = (name: string) =>
    clients.value.find(({ text }) => text.toLowerCase() === name.toLowerCase())

  return { clients, nextPage, hasFailed, getMoreClient, named }
}
