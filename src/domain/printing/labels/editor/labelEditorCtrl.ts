/*
 * Holds the state of the label editor for goods and package labels alike; what differs between
 * them comes from the policy. The label is one reactive object, and the selected index decides
 * which element a change goes to. Changes pass through apply, which keeps the element within reach
 * on the paper, while new elements are placed by addContent. Saving reads the stored template
 * again, merges it with the opened and the edited state, and then leaves the screen.
 */
import { computed, reactive, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { refilled } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  keepBoth,
  markStale,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { addPictures, scanCode } from '@/foundation/services'
import { chooseOne, showActions, useForm, useUnsavedGuard } from '@/foundation/widgets'
import { getLabelTemplates, saveLabelTemplate } from '../api'
import type { LabelPolicy } from '../policies'
import {
  allowedPosition,
  type Change,
  clampSide,
  extentOf,
  lastPosition,
  ontoPaper,
  type Position,
} from '../rules/editing'
import { printObjProblem, toLabelContent, toPrintObj } from '../rules/labelSettings'
import type { EditorMode, LabelElement, LabelField, LabelTemplate } from '../types'

export interface LabelEditing {
  policy: LabelPolicy
  mode: EditorMode
  template?: LabelTemplate
  /**
   * Called with the saved template before the editor goes back.
   */
  onSaved?: (template: LabelTemplate) => unknown
}

export const UNSAVED_TEMPLATE = ['模板信息还未保存，确认要退出？', ['取消', '继续退出']] as const

/**
 * In millimetres: how far from the left edge a new element starts, and its row when there is no
 * room further down.
 */
const MARGIN = 2

const companyLogo = () =>
  AppContext.mainCompany?.logo ||
  `${ServerConfig.cdnServer}/img/tavrel/app/common/default_logo.png?v=${Date.now()}`

export function useLabelEditor({ policy, mode, template, onSaved }: LabelEditing) {
  const { back } = useScreen()

  // Called twice for the same template, once for the opened state and once for the label being
  // edited. The content is built from serialised text each time, so edits do not reach the opened
  // state that toStore compares with.
  function textsOf(stored?: LabelTemplate) {
    const content = toLabelContent(JSON.stringify(stored?.objectContent))
    if (policy.kind === 'goods') content.printObj = toPrintObj(content.printObj)
    return { name: stored?.name ?? '', content }
  }
  const opened = textsOf(template)
  const name = ref(opened.name)
  const label = reactive(textsOf(template).content)

  const selected = ref<number>()
  // With nothing selected the index is -1, which finds no element, so this is undefined.
  const element = computed(() => label.content[selected.value ?? -1])
  const wasTouched = ref(false)
  const { markSaved } = useUnsavedGuard(
    () => [name.value, label, wasTouched.value],
    ...UNSAVED_TEMPLATE,
  )
  // A copy exists only once it is saved.
  wasTouched.value = mode === 'copy'

  // Selecting an element already counts as touching the template, so leaving then asks first.
  // Clearing the selection does not take that back.
  function touchContent(index?: number) {
    selected.value = index
    wasTouched.value ||= index !== undefined
  }

  /** A turned text that grows would leave the paper. */
  function apply({ change, message }: Change) {
    // The change is tried on a copy first, because the allowed position depends on the new size
    // and rotation.
    const changed = element.value && change && { ...element.value, ...change }
    if (element.value && changed) {
      const position = allowedPosition(policy.kind, label.document, changed)
      // The position comes last and so wins over the one in the change. On paper 40 wide, an
      // element drawn from its own position has 38 as its last x, so a drag to 45 ends at 38.
      Object.assign(element.value, change, position)
    }
    if (message) toastShow(message)
  }

  function dragTo(index: number, { x, y }: Position) {
    // Must come first, as apply works on the selected element.
    touchContent(index)
    apply({ change: { x: Math.round(x), y: Math.round(y) } })
  }

  function clampPaper(side: 'width' | 'height') {
    label.document[side] = clampSide(label.document[side], policy.paper[side])
  }

  function hasPaper(): boolean {
    const isKnown = !!label.document.width && !!label.document.height
    if (!isKnown) toastShow('请输入纸张大小！')
    return isKnown
  }

  /** Below what is there, while the paper has room. */
  function freeRow(): number {
    // Takes the lower end of each element as it is drawn, with its rotation.
    const ends = label.content.map((one) => extentOf(policy.kind, one).y[1])
    const below = Math.ceil(Math.max(MARGIN, ...ends))
    // On paper 30 high the last position is 28, so a row must be less than 26. If the lowest
    // element ends at 13.2 the new one starts at 14; if it ends at 26 it starts at 2 again, over
    // what is there.
    return below < lastPosition(label.document, 'y') - MARGIN ? below : MARGIN
  }

  function addContent(labelName: LabelElement['labelName'], members?: Partial<LabelElement>) {
    // Later members win: the caller's over the policy's blanks, and those over the position.
    const added = { labelName, x: MARGIN, y: freeRow(), ...policy.blanks[labelName], ...members }
    if (labelName === 'barcode') {
      // A code has to fit between the margins. On paper 30 wide, the 48 of a package barcode
      // becomes 26.
      added.width = clampSide(added.width, [1, (label.document.width ?? 0) - 2 * MARGIN])
    }
    // Text may run over the edge, but pictures and codes are moved until they lie on the paper
    // where they fit.
    const place = labelName !== 'text' && ontoPaper(policy.kind, label.document, added)
    // Since push returns the new length, one less is the index of the added element, which is
    // thereby selected.
    touchContent(label.content.push({ ...added, ...place }) - 1)
  }

  async function openFieldOperation() {
    if (!hasPaper()) return
    const field = await chooseOne<LabelField>({
      title: '选择字段',
      items: policy.fields,
      key: ({ value }) => value,
      text: (choice) => choice.name,
    })
    if (!field) return
    const { name: fieldName, value: param } = field
    addContent('text', { fieldName, param, param_pre: `${fieldName}:`, param_suffix: '' })
  }

  async function addPicture() {
    const [picture] = await addPictures({
      module: 'printTemplate',
      max: 1,
      albumText: '从相册选择单张',
    })
    if (picture) addContent('image', { src: picture.url })
  }

  async function addQrCode() {
    const content = await scanCode()
    if (content) addContent('qrcode', { content })
  }

  // The paper's size is needed first, because the free row and the barcode's width are worked out
  // from it.
  const openImageOperation = () =>
    hasPaper() &&
    showActions([
      { text: '上传图片', run: addPicture },
      !isShowScannerMode() && { text: '扫码添加二维码', run: addQrCode },
      { text: '店铺Logo', run: () => addContent('image', { src: companyLogo() }) },
      { text: policy.barcodeName, run: () => addContent('barcode') },
    ])

  function deleteContent() {
    // Compared with undefined because 0 is a valid index. The selection is then cleared, or it
    // would point at the element that moved up.
    if (selected.value !== undefined) label.content.splice(selected.value, 1)
    selected.value = undefined
  }

  /** A colleague may have changed the template since it was opened. */
  async function toStore() {
    const orderType = policy.orderType()
    // Only editing looks up the stored template. A copy or a new label goes out without an id or
    // lock version, so it does not overwrite its source.
    const before = mode === 'edit' ? template : undefined
    const now =
      before?.id && (await getLabelTemplates(orderType)).find(({ id }) => id === before.id)
    const edited = { name: name.value.trim(), content: label }
    const told = now && textsOf(refilled(now, before ?? {}))
    const whole = told ? await keepBoth(told, opened, edited) : edited
    // The lock version belongs to the template just read, which the merge was based on; the opened
    // one serves if that is no longer found.
    const { id, optimisticLockVersion } = now || before || {}
    const draft = { id, optimisticLockVersion, name: whole.name, orderType }
    return { draft, content: whole.content }
  }

  const form = useForm()
  const { saving, run } = useSave()

  function save() {
    if (!form.validate() || !hasPaper()) return undefined
    clampPaper('width')
    clampPaper('height')
    // The label type is added for this check and is not stored with the label.
    const problem = label.printObj && printObjProblem({ ...label.printObj, labelType: 'normal' })
    if (problem) return toastShow(problem)

    return run(async (ticket) => {
      const { draft, content } = await toStore()
      const saved = await withSpinner(saveLabelTemplate(draft, content, ticket))
      // Must precede going back, or the guard would ask about changes that are already stored.
      markSaved()
      markStale('labelTemplates')
      onSaved?.(saved)
      toastShow('保存成功！', { duration: 'short' })
      await back()
    })
  }

  return {
    name,
    label,
    selected,
    element,
    saving,
    touchContent,
    dragTo,
    apply,
    clampPaper,
    deleteContent,
    save,
    openFieldOperation,
    openImageOperation,
    addText: () => hasPaper() && addContent('text'),
  }
}
