/*
 * Loads one spec's detail, groups its values by the search key and adds new values. Adding goes
 * through a value store of its own, made without listeners, so the detail is reloaded afterwards
 * to show the new value.
 */
import { computed, ref } from 'vue'
import { useLoad, withSpinner } from '@/foundation/platform'
import { getSpecDetail } from '../../api/specs'
import { filterGroups, listValues } from '../../rules/specDictionary'
import { useSpecValues } from '../specDictionary'

export function useSpecValueSelect(specId: number) {
  const searchKey = ref('')
  const detail = useLoad(() => getSpecDetail(specId))
  const groups = computed(() =>
    detail.data.value ? filterGroups(listValues(detail.data.value), searchKey.value) : [],
  )
  const values = useSpecValues()

  /** A value needs a group, which only the first value of a spec brings with it. */
  async function addValue() {
    const known = await withSpinner(values.loadGroups(specId))
    // Until the detail has loaded this compares undefined with 0, so the value is not taken for
    // the first.
    const isFirst = known.length === 0 && detail.data.value?.propertyValueVOList.length === 0
    const added = isFirst
      ? await values.addValue(specId)
      : await values.editValue({ propertyId: specId, name: '', defaultType: 0, status: 1 })
    if (added) await detail.reload()
    return added
  }

  return { searchKey, detail, groups, addValue }
}
