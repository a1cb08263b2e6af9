/*
 * Keeps track of the unit names on the paper that matched no unit of the company, and lets the
 * user add them. The set is filled once from the paper's rows and shrinks as units are saved;
 * `waiting` narrows it to rows that are still unlinked.
 */
import { computed, shallowReactive, type ShallowRef } from 'vue'
import { getUnits, units } from '@/domain/goods/api/dictionaries'
import type { Unit } from '@/domain/goods/types/units'
import { getUserAccResource } from '@/foundation/core/appContext'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { saveEntry } from '@/foundation/widgets'
import type { ImportItem, UnitEntry } from '../types'

/** Units that the paper names and the company does not have. */
export function useNewUnits(
  item: ShallowRef<ImportItem>,
  onPaper: ImportItem,
  updateLists: () => Promise<void>,
) {
  // A set, so a unit named in five rows is offered once. It is reactive so that a deletion updates
  // `waiting`.
  const unknown = shallowReactive(
    new Set(
      onPaper.goodsList.flatMap(({ unitId, unitName }) =>
        unitId === undefined && unitName ? unitName : [],
      ),
    ),
  )
  const mayAdd = getUserAccResource('unitEdit')

  async function addNewUnit(name: string): Promise<Unit | undefined> {
    const texts = { saidOfSuccess: '单位新增成功！', saidOfFailure: '单位新增失败！' }
    const saved = await withSpinner(saveEntry(units, { ...units.blank, name }, texts))
    if (!saved) return undefined
    // Deleted only after the save, so a failed one can be tried again. From then on findUnit looks
    // the name up in the company's list.
    unknown.delete(name)
    void updateLists()
    return saved
  }

  /** The company's unit of this name, which the user may add here. */
  async function findUnit(
    name: string,
  ): Promise<Pick<UnitEntry, 'unitId' | 'unitName'> | undefined> {
    if (!name) return undefined
    const question = `"${name}"为新单位，是否新增？`
    // An unknown name needs both the right to add and the user's yes, and gives undefined
    // otherwise. Any other name is looked up by exact match, without a question.
    const unit = unknown.has(name)
      ? mayAdd && (await showConfirm(question, { buttons: ['取消', '确定'] }))
        ? await addNewUnit(name)
        : undefined
      : (await withSpinner(getUnits())).find((one) => one.name === name)
    return unit && { unitId: unit.id, unitName: unit.name }
  }

  return {
    mayAdd,
    addNewUnit,
    findUnit,
    /** Those that rows still wait for. */
    waiting: computed(() => {
      // Linked rows give an empty name, which never matches because the set holds no empty names.
      const names = item.value.goodsList.map((row) => (row.related ? '' : row.originItem.unitName))
      return [...unknown].filter((name) => names.includes(name))
    }),
  }
}

export type NewUnits = ReturnType<typeof useNewUnits>
