/*
 * Narrows the dictionary's specs by a typed keyword and opens the windows that add, import and
 * manage them. The rows are computed from the dictionary's own list, so its reloads show up here.
 */
import { computed, ref } from 'vue'
import { defineWindow, whileHere } from '@/foundation/platform'
import { matchesKeyword } from '@/foundation/widgets'
import type { SpecDictionary } from '../specDictionary'

const openImportSpec = defineWindow(() => import('./ImportSpec.vue'))
const openSpecGroupManage = defineWindow(() => import('../values/SpecGroupManage.vue'))

/** The searched specs, and what both the page and the chooser do with them. */
export function useSpecList(dictionary: SpecDictionary) {
  const keyword = ref('')
  const all = computed(() => dictionary.specs.data.value ?? [])
  const rows = computed(() => all.value.filter(({ name }) => matchesKeyword(keyword.value, name)))

  async function add() {
    // A keyword without any hit is offered as the new name; with hits the popup starts blank.
    const spec = await dictionary.showAddSpecPopup(rows.value.length === 0 ? keyword.value : '')
    if (spec) keyword.value = ''
    return spec
  }

  async function importSpec() {
    if (!(await openImportSpec({ takenNames: all.value.map(({ name }) => name) }))) return
    // Cleared so that the old filter cannot hide the imported specs.
    keyword.value = ''
    await dictionary.specs.reload()
  }

  async function manage(specId: number) {
    await whileHere(dictionary.loadGroups(specId))
    await openSpecGroupManage({ dictionary, specId })
  }

  return { keyword, rows, add, importSpec, manage }
}
