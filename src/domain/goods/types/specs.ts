import type { SpecGroup, SpecValue } from '.'

export interface SpecDetail {
  propertyValueGroupVOList: SpecGroup[]
  propertyValueVOList: SpecValue[]
}

/** A group with its values in their order. */
export interface ValueGroup extends SpecGroup {
  values: SpecValue[]
}

/** A value as it is edited; a new one has no `id` and no place yet. */
export type SpecValueDraft = Omit<SpecValue, 'id' | 'showOrder' | 'groupId'> & Partial<SpecValue>

/** A ready-made spec that can be imported. */
export interface SpecTemplate {
  name: string
  groups: { name: string; values: string[] }[]
}

/** The values that a goods item takes of one spec. */
export interface ValuePicking {
  chosenIds(): ReadonlySet<number>
  select(values: SpecValue[]): void
  unselect(values: SpecValue[]): Promise<void>
}
