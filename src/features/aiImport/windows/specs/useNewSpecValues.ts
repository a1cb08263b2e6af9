/*
 * Fills an open choice of spec values from a list of names. `readNames` matches the names against
 * the company's current values, puts the result into the shared `skuPropertyList`, and hands the
 * unknown ones on to be confirmed and then saved. Saved values are written back into the same ref,
 * so whoever owns it sees both steps without a return value.
 */
import type { ShallowRef } from 'vue'
import { areValueNamesFree, saveValues } from '@/domain/goods/api/specs'
import { hasSpecialCharacter } from '@/domain/goods/rules/specDictionary'
import { getUserAccResource } from '@/foundation/core/appContext'
import { showConfirm, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { getPropertyListAndValue } from '../../api'
import { hasValue, type NewSpecValue, readSpecNames, withSpecValue } from '../../rules/specEntries'
import type { SpecEntry } from '../../types'

/** Reads the paper's spec names, and adds those that the company lacks once the user agrees. */
export function useNewSpecValues(
  names: readonly string[],
  skuPropertyList: ShallowRef<readonly SpecEntry[]>,
) {
  const { run } = useSave()

  const addPropertyValue = (entries: readonly NewSpecValue[]) =>
    run(async (ticket) => {
      const unsound = entries.filter(({ name }) => hasSpecialCharacter(name))
      for (const { name } of unsound) toastShow(`"${name}"规格值不能包含特殊字符`)
      const values = entries.filter((entry) => !unsound.includes(entry))
      if (values.length === 0) return
      // A ticket with a pending key skips the name check: values that an earlier try of this save
      // may have stored would otherwise count as duplicates.
      const isFree = ticket.pendingKey || (await withSpinner(areValueNamesFree(values)))
      if (!isFree) return toastShow('规格值重复! ')
      const saved = await withSpinner(saveValues(values, ticket))
      // One paper can bring several values of one spec, so its name tells which is which.
      for (const { name, propertyId } of values) {
        const value = saved.find((one) => one.propertyId === propertyId && one.name === name)
        if (value) skuPropertyList.value = withSpecValue(skuPropertyList.value, value)
      }
    })

  async function addPropertyAlert(entries: readonly NewSpecValue[]): Promise<void> {
    const texts = entries.map(({ name }) => `"${name}"`).join('、')
    const question = `${texts}为新规格值，是否新增？`
    if (await showConfirm(question, { buttons: ['取消', '确定'] })) await addPropertyValue(entries)
  }

  async function readNames(): Promise<void> {
    // `every` is true of an empty list, so without specs nothing is requested either.
    const isDone = skuPropertyList.value.every(hasValue)
    if (isDone || names.length === 0) return
    const { specValues } = await withSpinner(getPropertyListAndValue())
    const { entries, newValues } = readSpecNames(skuPropertyList.value, names, specValues)
    // Set before the question is asked, so the matches stay even if the user declines the new
    // values.
    skuPropertyList.value = entries
    if (newValues.length > 0 && getUserAccResource('goodsManEdit'))
      await addPropertyAlert(newValues)
  }

  return { readNames }
}
