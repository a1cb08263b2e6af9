import { includeEmoji } from '@/foundation/core/text/texts'
import type { SpecValue } from '../types'
import type { SpecDetail, SpecValueDraft, ValueGroup } from '../types/specs'

export const MAX_SPECS = 30
export const MAX_DEFAULT_SPECS = 3
export const MAX_NAME_LENGTH = 16
export const SPEC_IN_USE = '该规格已选过，请勿重复选择'

/** Groups in the order of their ids. A value whose group is unknown is not listed. */
export function groupValues(detail: SpecDetail): ValueGroup[] {
  return [...detail.propertyValueGroupVOList]
    .sort((a, b) => a.id - b.id)
    .map((group) => ({
      ...group,
      values: detail.propertyValueVOList.filter((value) => value.groupId === group.id),
    }))
}

export const valuesOf = (groups: ValueGroup[]) => groups.flatMap((group) => group.values)

/** Values below their groups, or all of them in a spec that has no groups. */
export function listValues({
  propertyValueGroupVOList: groups,
  propertyValueVOList: values,
}: SpecDetail): Pick<ValueGroup, 'name' | 'values'>[] {
  if (groups.length === 0) return values.length > 0 ? [{ name: '', values }] : []
  return groups.map(({ id, name }) => ({
    name,
    values: values.filter(({ groupId }) => groupId === id),
  }))
}

/** The groups that have a value containing the text, with only those values. */
export function filterGroups<Group extends Pick<ValueGroup, 'values'>>(
  groups: Group[],
  text: string,
): Group[] {
  const key = text.trim().toLowerCase()
  if (!key) return groups
  const matches = (value: SpecValue) => value.name.toLowerCase().includes(key)
  return groups
    .map((group) => ({ ...group, values: group.values.filter(matches) }))
    .filter((group) => group.values.length > 0)
}

/** Order numbers belong to the places: the values move, the numbers stay. */
export function moveValue(values: SpecValue[], from: number, to: number): SpecValue[] {
  const moved = [...values]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved.map((value, place) => ({
    ...value,
    showOrder: values[place]?.showOrder ?? value.showOrder,
  }))
}

export const hasSpecialCharacter = (name: string) => /['"]/.test(name) || includeEmoji(name)

export function findSpecNameProblem(name: string): string | undefined {
  if (!name) return '请输入规格名'
  if (name.length > MAX_NAME_LENGTH) return '规格名不能超过16个字符'
  return hasSpecialCharacter(name) ? '规格名不能包含特殊字符' : undefined
}

export function findGroupNameProblem(
  name: string,
  tooLong = '规格分组名不能超过16个字符',
): string | undefined {
  if (!name) return '请输入规格分组名'
  return name.length > MAX_NAME_LENGTH ? tooLong : undefined
}

export function findValueProblem(value: SpecValueDraft): string | undefined {
  if (value.defaultType === 1 && value.status === 0) return '默认规格值不可以停用'
  if (value.groupId === undefined) return '规格分组不能为空'
  if (!value.name) return '规格值不能为空'
  return hasSpecialCharacter(value.name) ? '规格值不能包含特殊字符' : undefined
}
