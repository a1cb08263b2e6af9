/*
 * Holds the state of the template editor and saves it. The groups are built once from the
 * catalogue and the saved records, changed in place by renaming and moving, and turned back into
 * records on saving. The local `saved` supplies the ids and lock versions for that, so it is
 * replaced each time the back end is read again. A successful save ends by closing the editor.
 */
import { reactive } from 'vue'
import {
  copyCustomFieldsToOthers,
  type CustomField,
  getCustomFields,
  saveCustomFields,
} from '@/foundation/core/commonDataInterface/customFields'
import { hasStatusCode, StatusCode } from '@/foundation/core/http'
import { joinFacts } from '@/foundation/core/text/texts'
import { showPrompt, toastShow, useSave } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { ShareTempAttrs, type Template } from './catalogue'
import {
  buildGroups,
  fieldsToPrint,
  fieldsToSave,
  moveField,
  type TemplateGroup,
} from './templateFields'
import type { TemplateField } from './types'

export interface TemplateDetailProps {
  template: Template
  saved: CustomField[]
  /** Hears what the back end holds of the template now. */
  onReadBack: (fields: CustomField[]) => void
}

const usualNameOf = ({ fieldKey }: TemplateField) =>
  ShareTempAttrs.find((field) => field.fieldKey === fieldKey)?.displayName ?? ''

/** What a renamed field holds, and where a field is shown. */
export function noteOf(field: TemplateField): string {
  const usualName = usualNameOf(field)
  // Only a changed beginning counts as a rename, so the ending that `asSaved` puts after a title
  // brings no note. A key the catalogue lacks has the usual name '', which every name starts with,
  // so it gets none either.
  const notes = [
    !field.displayName.startsWith(usualName) && `原名：${usualName}`,
    field.isOnlyPdf && '仅PDF',
  ]
  return joinFacts(...notes)
}

export function useTemplateDetail(props: TemplateDetailProps, close: () => void) {
  const { template } = props
  let { saved } = props
  const groups = reactive(buildGroups(template, saved))
  useUnsavedGuard(() => groups)
  const { saving, run } = useSave()

  async function rename(field: TemplateField) {
    const options = {
      defaultText: field.displayName,
      placeholder: usualNameOf(field),
      maxlength: 20,
    }
    // A prompt that gives nothing back and a name of mere blanks both leave the old name standing.
    field.displayName = (await showPrompt('修改名称', options))?.trim() || field.displayName
  }

  function move(group: TemplateGroup, from: number, to: number) {
    // `moveField` leaves its input alone and returns a new array, so the move takes effect only
    // through this assignment.
    group.fields = moveField(group, from, to)
  }

  async function readBack() {
    saved = await getCustomFields({ type: template.val })
    props.onReadBack(saved)
  }

  async function save() {
    const shown = fieldsToPrint(groups, 'excel')
    // Fields with `btns` are options, not columns, so they don't count as a choice. `every` is
    // also true of an empty list, which refuses a template with nothing shown. Asking for 'excel'
    // leaves out the PDF-only fields, so those alone are not enough.
    if (shown.every(({ btns }) => btns)) return toastShow('请至少选择一个字段')
    await run(async () => {
      // Built anew on each attempt: after a conflict `saved` holds the newer lock versions, and
      // the next save sends those with the user's edits, which `readBack` doesn't touch.
      const fields = fieldsToSave(template, groups, saved)
      const { content } = await saveCustomFields(fields).catch(async (error: unknown) => {
        // A colleague's save has reached these fields. The user is told, and may save over it.
        if (hasStatusCode(error, StatusCode.changedMeanwhile)) await readBack()
        // Thrown on so that the steps below are skipped and the editor stays open with the edits
        // in it.
        throw error
      })
      copyCustomFieldsToOthers(fields)
      await readBack()
      toastShow(content || '保存模板配置成功')
      close()
    })
  }

  return { groups, saving, rename, move, save }
}
