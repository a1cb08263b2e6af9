import { defineWindow, toastShow } from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import { getPropertyList } from '../api/specs'
import { SPEC_IN_USE } from '../rules/specDictionary'

/** The specs and values of a goods item. What was not confirmed is dropped. */
export const pickSpecs = defineWindow(() => import('../specs/choice/SpecChoiceWindow.vue'))

/** One value of a spec. */
export const pickSpecValue = defineWindow(() => import('../specs/oneValue/SpecValueSelect.vue'))

interface SpecPick {
  selectedId?: number
  /** These can be seen, but not chosen. */
  usedIds?: readonly number[]
}

/** One of the company's specs. */
export const pickSpec = ({ selectedId, usedIds = [] }: SpecPick = {}) =>
  chooseOne({
    title: '选择规格',
    placeholder: '搜索规格',
    searchable: true,
    emptyText: '还没有规格',
    items: getPropertyList,
    key: ({ id }) => id,
    text: ({ name }) => name,
    note: ({ id }) => (usedIds.includes(id) ? '已选过' : undefined),
    selected: selectedId,
    mayChoose({ id }) {
      const isUsed = usedIds.includes(id)
      if (isUsed) toastShow(SPEC_IN_USE)
      return !isUsed
    },
  })
