/*
 * Keeps the template list of the chosen category together with the user's choice in it, and adds,
 * edits and deletes from there. A change of category clears the choice and reloads the list; each
 * newly loaded list then confirms the choice or falls back to the template in use. Editing and
 * deleting act on that choice, and both reload the list afterwards.
 */
import { computed, ref, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { toastShow, useLoad, useSave, whileHere, withSpinner } from '@/foundation/platform'
import { deleteTemplate, getSmsAccountInfo, getTemplates, getUserCategory } from '../../api'
import type { SmsDocument, SmsTemplate } from '../../types'
import type { SmsCentre } from '../smsCentreCtrl'
import { openTemplateEditor } from './templateWindows'
import type { CategoryChoice } from '../useCategoryChoice'

interface TemplatesOptions {
  centre: SmsCentre
  document: SmsDocument
  choice: CategoryChoice
  /** Where the service's own templates may be changed, as copies. */
  mayCopy: () => boolean
}

/** The templates of the chosen category. The one in use is chosen at first. */
export function useTemplates({ centre, document, choice, mayCopy }: TemplatesOptions) {
  const { module, category } = choice
  const chosenId = ref<number>()
  const { run } = useSave()

  const list = useLoad(async () => {
    const ids = { categoryId: category.value?.id ?? 0, moduleId: module.value?.id ?? 0 }
    const [templates, settings] = await Promise.all([
      getTemplates(ids.categoryId, ids.moduleId),
      // Only marks the template in use.
      unlessFailed(getUserCategory(ids)),
    ])
    // The ids travel with the templates, so that a deletion names the category this list was
    // loaded for, even if another has been chosen meanwhile.
    return { ...templates, ...ids, usedId: settings?.category?.templateId }
  })
  watch(category, () => {
    chosenId.value = undefined
    void withSpinner(list.reload())
  })
  watch(list.data, (loaded) => {
    const ids = loaded?.templateList.flatMap(({ templateId }) => templateId ?? []) ?? []
    // A choice that is still in the list stays. With templates 5 and 7, and 7 in use, an empty
    // choice becomes 7, while a choice of 5 is kept. If the one in use is not listed either,
    // nothing is chosen.
    if (!ids.includes(chosenId.value ?? 0)) chosenId.value = ids.find((id) => id === loaded?.usedId)
  })

  const chosen = computed(() =>
    list.data.value?.templateList.find(
      ({ templateId }) => templateId && templateId === chosenId.value,
    ),
  )
  // An empty accountId does not count as the service's, even when sysAccountId is empty too.
  const isSystem = ({ accountId }: SmsTemplate) =>
    accountId !== '' && accountId === list.data.value?.sysAccountId

  async function showEditModal(template?: SmsTemplate, isCopy = false) {
    if (!module.value || !category.value) return undefined
    // A template is stored with the signature.
    const account = centre.account.data.value ?? (await whileHere(getSmsAccountInfo()))
    const saved = await openTemplateEditor({
      document,
      template,
      isCopy,
      module: module.value,
      category: category.value,
      signature: account.signName,
    })
    if (!saved) return undefined
    // Set before the reload, so that the watcher on the list finds the stored template chosen and
    // keeps it. This matters for a copy, which has another id than its source.
    chosenId.value = saved.templateId
    await list.reload()
    return saved
  }

  function editChosen() {
    const template = chosen.value
    if (!template) return toastShow('请选择要编辑的模板')
    if (isSystem(template) && !mayCopy()) return toastShow('该模板为系统模板，不可编辑')
    // The service's own template opens as a copy, and the company's for editing in place.
    return showEditModal(template, isSystem(template))
  }

  function deleteChosen() {
    const template = chosen.value
    if (!template) return toastShow('请先选择要删除的模板')
    if (isSystem(template)) return toastShow('该模板为系统模板，不可删除')
    return run(async () => {
      const { categoryId, moduleId } = list.data.value ?? template
      try {
        const told = await deleteTemplate({ ...template, categoryId, moduleId })
        toastShow(told, { duration: 'short' })
      } finally {
        // Reloads after a failure too, so the list shows what is really stored.
        await list.reload()
      }
    })
  }

  return {
    list,
    chosenId,
    isSystem,
    // The wrapper drops arguments such as a click event, which would otherwise be taken for the
    // template to edit.
    addTemplate: () => showEditModal(),
    editChosen,
    deleteChosen,
  }
}
