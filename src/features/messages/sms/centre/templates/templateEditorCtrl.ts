/*
 * Holds the state behind the form in which a message template is written, edited or copied. The
 * name and text live in refs that the variable picker, the length counters and save share. Saving
 * runs a fixed chain: signature, name lookup, form validation, text checks, then a merge with what
 * is stored now, and last the request itself. A check that fails ends the chain early, and neither
 * markSaved nor onSaved is reached.
 */
import { computed, nextTick, ref } from 'vue'
import { refilled } from '@/foundation/core/http/sent'
import { keepBoth, showAlert, showPrompt, toastShow, useSave } from '@/foundation/platform'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import {
  contentOf,
  GOODS_LINK,
  hasSpecialCharacter,
  longestContent,
  messageCount,
  utf16toEntities,
  variableOf,
  wholeText,
} from '../../../rules/smsText'
import { getTemplates, saveTemplate, templateNameExists } from '../../api'
import type { SmsCategory, SmsDocument, SmsModule, SmsTemplate, SmsVariable } from '../../types'

export interface TemplateEditorProps {
  document: SmsDocument
  module: SmsModule
  category: SmsCategory
  /** The company's, which stands before every message. */
  signature: string
  /** To begin with. Without it, the template is written from nothing. */
  template?: SmsTemplate
  /** The service's own template stays as it is, and becomes a new one of the company. */
  isCopy?: boolean
}

/**
 * The two parts a user can edit, in the same shape as the edited values, so that toStore can
 * compare the versions field by field.
 */
const textsOf = ({ name, templateContent }: SmsTemplate) => ({
  name,
  content: contentOf(templateContent),
})

type Area = () => HTMLTextAreaElement | null

/** The variables of the category, put in where the cursor stands. */
function useVariables(
  { document, category, signature }: TemplateEditorProps,
  content: { value: string },
  area: Area,
) {
  const { typeList, nameList } = document.variate
  // A type is known by its position in typeList counted from 1, and the category's sources name
  // the types it may use. With sources [1, 3] and four types, the tabs are 1 and 3. A category
  // without sources gets no tabs.
  const tabs = typeList.flatMap(({ name }, index) =>
    category.sources?.includes(index + 1) ? { value: index + 1, text: name } : [],
  )
  const tab = ref(tabs[0]?.value ?? 0)
  const variables = computed(() =>
    nameList
      .filter(({ type }) => type === tab.value)
      .map((variable) => ({
        ...variable,
        text: variable.name.split('&lt;')[0] || variableOf(variable.name),
      })),
  )
  // Offered as the default the next time a goods link is put in, for as long as this editor lives.
  let latestNumber = ''

  async function withGoodsNumber() {
    const question = '请输入商品的货号，以生成对应商品的详情页短链接'
    const goodsSn = await showPrompt(question, { defaultText: latestNumber })
    if (!goodsSn) return undefined
    latestNumber = goodsSn
    // The replacement is a function so that a typed number goes in literally. In a plain string,
    // replace would expand sequences such as $&.
    return GOODS_LINK.replace('xxx', () => goodsSn)
  }

  async function choiceVariate(variable: SmsVariable) {
    // Text and selection are read before the prompt for a goods number can open, so the variable
    // lands where the cursor stood when it was picked. Without a field, it goes to the end of the
    // text.
    const field = area()
    const before = content.value
    const { selectionStart: start, selectionEnd: end } = field ?? {
      selectionStart: before.length,
      selectionEnd: before.length,
    }
    const chosen = variableOf(variable.name)
    if (before.length + chosen.length > longestContent(signature)) return
    const text = chosen === GOODS_LINK ? await withGoodsNumber() : chosen
    // Nothing is inserted when the prompt for the goods number gave no number.
    if (!text) return
    content.value = before.slice(0, start) + text + before.slice(end)
    // Vue writes the new text into the textarea on the next tick, and the cursor can be placed
    // behind the insertion only then. With the cursor at 3 and a variable of 4 characters, it
    // moves to 7.
    await nextTick()
    field?.focus()
    field?.setSelectionRange(start + text.length, start + text.length)
  }

  return { tabs, tab, variables, choiceVariate }
}

export function useTemplateEditor(
  props: TemplateEditorProps,
  { area, onSaved }: { area: Area; onSaved: (template: SmsTemplate) => unknown },
) {
  const { module, category, signature, template, isCopy } = props
  // The baseline for the merge in toStore. A copy has neither a baseline nor a name of its own, so
  // it is treated as a new template.
  const opened = template && !isCopy ? textsOf(template) : undefined
  const ownName = template && !isCopy ? template.name : undefined
  // A copy of a template named A starts as 新增-A, while an edited one keeps its name.
  const newName = ref(template && isCopy ? `新增-${template.name}` : (template?.name ?? ''))
  const content = ref(template ? contentOf(template.templateContent) : '')
  const hasSameTemName = ref(false)
  const form = useForm()
  const { saving, run } = useSave()
  const { markSaved } = useUnsavedGuard(() => [newName.value, content.value])

  async function validateSameTemName() {
    const name = newName.value.trim()
    const isNew = name !== '' && name !== ownName
    // An empty name, or the one the template already bears, is settled without a request.
    // Otherwise a template would clash with itself when only its text is edited.
    hasSameTemName.value = isNew && (await templateNameExists(category.id, module.id, name))
  }

  /** Whether the text holds none of the characters with which the service marks its own. */
  async function dealLetterNum(): Promise<boolean> {
    if (!hasSpecialCharacter(content.value)) return true
    await showAlert('模板内容不能含有特殊字符$[]{}【】')
    return false
  }

  /** A colleague may have changed the template since it was opened. */
  async function toStore() {
    const edited = { name: newName.value.trim(), content: content.value }
    // A new template or a copy has no stored counterpart to merge with.
    if (!opened || !template?.templateId) return edited
    const { templateList } = await getTemplates(category.id, module.id)
    const stored = templateList.find(({ templateId }) => templateId === template.templateId)
    // Three versions meet here: stored now, as opened and as edited. If the template is no longer
    // in the list, the edited values are sent as they are.
    return stored ? keepBoth(textsOf(refilled(stored, template)), opened, edited) : edited
  }

  const save = () =>
    run(async (ticket) => {
      // The signature becomes part of the stored text through wholeText, so this comes before any
      // request.
      if (!signature) return toastShow('短信签名不能为空')
      // The lookup must finish before the form is validated, so that hasSameTemName speaks of the
      // current name and not of an earlier one.
      await validateSameTemName()
      if (!form.validate()) return
      if (!content.value.trim()) return toastShow('请输入短信内容')
      if (!(await dealLetterNum())) return
      const whole = await toStore()
      // A copy goes without a templateId, so it cannot overwrite the template it was made from.
      const saved = await saveTemplate(
        {
          templateId: isCopy ? undefined : template?.templateId,
          categoryId: category.id,
          moduleId: module.id,
          name: whole.name,
          templateContent: wholeText(signature, utf16toEntities(whole.content)),
        },
        ticket,
      )
      // Comes before onSaved, so that nothing counts as unsaved if the callback closes the editor.
      markSaved()
      toastShow('保存成功', { duration: 'short' })
      onSaved(saved)
    })

  return {
    newName,
    content,
    inputNum: computed(() => content.value.length),
    numBranches: computed(() => messageCount(content.value)),
    longest: longestContent(signature),
    hasSameTemName,
    validateSameTemName,
    dealLetterNum,
    variate: useVariables(props, content, area),
    saving,
    save,
  }
}
