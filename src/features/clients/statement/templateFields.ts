/*
 * Merges the fixed catalogue of fields with the records a user has saved, and splits them again
 * for saving. `buildGroups` makes the groups that the editor changes, `fieldsToPrint` picks what a
 * document shows, and `fieldsToSave` pairs each field with its stored record once more. The
 * position of a field lives in `showOrder`, which `moveField` hands out afresh after a move.
 */
import type { CustomField } from '@/foundation/core/commonDataInterface/customFields'
import { filled } from '@/foundation/core/http/sent'
import { ShareTempAttrs, type Template, TITLE_FIELD } from './catalogue'
import type { DocType, FieldGroup, TemplateField } from './types'

export interface TemplateGroup {
  titleType: FieldGroup
  fields: TemplateField[]
}

/**
 * Cuts at the first point: 'saleDetail.businessSn' gives 'businessSn'. Without a point `indexOf`
 * is -1, the cut starts at 0 and the key stays whole.
 */
export const columnOf = ({ fieldKey }: TemplateField) => fieldKey.slice(fieldKey.indexOf('.') + 1)

/**
 * Key and template must both match, since a field of the same key may be saved for another
 * template.
 */
const savedAs = (template: Template, saved: CustomField[], { fieldKey }: TemplateField) =>
  saved.find((field) => field.type === template.val && field.fieldKey === fieldKey)

function asSaved(field: TemplateField, template: Template, saved: CustomField[]): TemplateField {
  const own = savedAs(template, saved, field)
  // A field never saved keeps the catalogue's values. Only the title gets the template's text
  // added, and once it is saved the stored name is used as it is.
  if (!own) {
    const ending = field.fieldKey === TITLE_FIELD ? `(${template.text})` : ''
    return { ...field, displayName: field.displayName + ending }
  }
  const { displayName, selectedFlag, enableFlag, showOrder } = own
  return filled(field, { displayName: displayName ?? '', selectedFlag, enableFlag, showOrder })
}

/** The catalogue's fields for a template, as the user has saved them. */
export function buildGroups(template: Template, saved: CustomField[]): TemplateGroup[] {
  // `filter` and `map` make new arrays and `asSaved` new objects, so neither sorting nor later
  // edits reach the shared catalogue. Fields with equal `showOrder` stay in catalogue order.
  return template.groups.map((titleType) => ({
    titleType,
    fields: ShareTempAttrs.filter((field) => field.titleType === titleType)
      .map((field) => asSaved(field, template, saved))
      .sort((a, b) => a.showOrder - b.showOrder),
  }))
}

export function fieldsToPrint(groups: TemplateGroup[], docType: DocType): TemplateField[] {
  // The result runs group by group and keeps the order within each, which becomes the order of the
  // columns.
  return groups
    .flatMap(({ fields }) => fields)
    .filter(({ enableFlag, selectedFlag }) => enableFlag === 1 && selectedFlag > 0)
    .filter(({ isOnlyPdf }) => !isOnlyPdf || docType === 'pdf')
}

/** `saved` tells which stored record each field replaces. */
export function fieldsToSave(template: Template, groups: TemplateGroup[], saved: CustomField[]) {
  return groups
    .flatMap(({ fields }) => fields)
    .map((field): CustomField => {
      const { fieldKey, displayName, selectedFlag, enableFlag, showOrder } = field
      // A field without a stored record gets undefined for both. Hidden fields are sent too, so
      // that their flags and order are kept.
      const { id, optimisticLockVersion } = savedAs(template, saved, field) ?? {}
      const stored = { id, optimisticLockVersion, type: template.val }
      return { ...stored, fieldKey, displayName, selectedFlag, enableFlag, showOrder }
    })
}

/** Nothing can be dropped above the four debts, or above the first field of any other group. */
export function moveField({ titleType, fields }: TemplateGroup, from: number, to: number) {
  const highest = titleType === 'totalInfo' || titleType === 'totalInfoDetail' ? 4 : 1
  const moved = [...fields]
  // The inner `splice` runs first, so `to` counts in the list without the moved field. From 1 to 3
  // turns A B C D into A C D B; in a totals group, a drop at 2 lands at 4.
  moved.splice(Math.max(to, highest), 0, ...moved.splice(from, 1))
  // The order numbers stay with the positions and the fields change places beneath them. With 10,
  // 20 and 30, moving the third field to the second place gives it 20 and the former second 30.
  return moved.map((field, position) => ({
    ...field,
    showOrder: fields[position]?.showOrder ?? position,
  }))
}
