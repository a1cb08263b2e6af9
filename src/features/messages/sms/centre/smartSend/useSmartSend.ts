/*
 * Shows and changes how one category of messages goes out by itself: whether it is on, who gets it
 * and at what hour. `stored` is the base for what is shown, and each change goes through `save`,
 * which merges it into the stored condition. The saved category then replaces the loaded one and
 * is passed on to the centre and to `updateSmartSmsConfigs`.
 */
import { computed } from 'vue'
import { isOn } from '@/foundation/core/numbers/flags'
import { toastShow, useLoad, useSave } from '@/foundation/platform'
import { chooseOption } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { getUserCategory, saveUserCategory } from '../../api'
import type { SendCondition, SmsCategory, SmsModule, SmsTemplate, UserCategory } from '../../types'
import { readCondition, updateSmartSmsConfigs } from '../../smartSms'
import { chooseClientItems } from '../../../chooseClientItems'
import { HOURS } from '../sendTime'
import type { SmsCentre } from '../smsCentreCtrl'

const AT_ONCE = '实时发送'

/** How the company sends one category by itself. Each change is stored at once. */
export function useSmartSend(props: {
  centre: SmsCentre
  module: SmsModule
  category: SmsCategory
}) {
  const ids = { categoryId: props.category.id, moduleId: props.module.id }
  const { saving, run } = useSave()
  const settings = useLoad(() => getUserCategory(ids))
  // A category never set up counts as switched off with an empty condition. That empty text is not
  // the same as undefined, which `isUntold` looks for.
  const stored = computed<UserCategory>(
    () => settings.data.value?.category ?? { ...ids, isOpen: 0, sendCondition: '' },
  )
  const condition = computed(() => readCondition(stored.value.sendCondition))
  // The condition is unknown here, not empty, so the texts show a dash and a mere switch on or off
  // does not write one.
  const isUntold = computed(() => stored.value.sendCondition === undefined)
  const items = useLoad(() => getClientItems())

  const save = (change: { isOpen?: boolean; condition?: SendCondition }) =>
    run(async () => {
      // Later spreads win: the default, then what is stored, then the change. With 09:00 stored, a
      // change of `sendTime` to undefined covers it, and `JSON.stringify` leaves the key out,
      // which means at once.
      const sendCondition: SendCondition = {
        clientItems: 'all',
        ...condition.value,
        ...change.condition,
      }
      const category = await saveUserCategory({
        ...ids,
        // What was neither told nor chosen stays as it is.
        isOpen: change.isOpen === undefined ? stored.value.isOpen : Number(change.isOpen),
        sendCondition:
          isUntold.value && !change.condition ? undefined : JSON.stringify(sendCondition),
      })
      // The null only serves where nothing was loaded; otherwise the loaded template wins over it.
      // The saved category comes last and replaces the old one.
      settings.data.value = { usingTemplate: null, ...settings.data.value, category }
      props.centre.markSwitched(category)
      updateSmartSmsConfigs(category)
      toastShow('保存成功', { duration: 'short' })
    })

  const rangeText = computed(() => {
    if (isUntold.value) return '—'
    const { clientItems = 'all' } = condition.value
    if (clientItems === 'all') return '全部客户'
    // Turned into numbers because `includes` compares strictly, and an id kept as text would not
    // match.
    const chosen = clientItems.map(Number)
    const names = items.data.value?.filter(({ id }) => chosen.includes(id)).map(({ name }) => name)
    // While the categories are not loaded, or none of the ids match, the count is shown in place
    // of the names.
    return names?.join('、') || `${chosen.length} 个客户分类`
  })

  async function chooseRange() {
    const { clientItems } = condition.value
    const isAll = await chooseOption(
      '接收客户',
      [
        { value: true, text: '全部客户' },
        { value: false, text: '指定客户分类' },
      ],
      clientItems === undefined || clientItems === 'all',
    )
    // The option itself is tested, not its value: nothing chosen means cancelled, while the choice
    // of certain categories carries the value false.
    if (!isAll) return
    if (isAll.value) return save({ condition: { clientItems: 'all' } })
    const chosen = await chooseClientItems(
      Array.isArray(clientItems) ? clientItems.map(Number) : [],
    )
    // An empty choice is refused with a hint, and a cancelled one passes silently. Neither is
    // stored.
    if (chosen?.length === 0) return toastShow('请选择客户分类')
    if (chosen) await save({ condition: { clientItems: chosen } })
  }

  async function chooseHour() {
    // The empty text stands for at once in the list and becomes undefined when saved.
    const hours = [{ value: '', text: AT_ONCE }, ...HOURS]
    const chosen = await chooseOption('发送时间', hours, condition.value.sendTime ?? '')
    if (chosen) await save({ condition: { sendTime: chosen.value || undefined } })
  }

  return {
    settings,
    saving,
    isOpen: computed(() => isOn(stored.value.isOpen) ?? false),
    // Changes the switch alone; `save` keeps the stored condition.
    setOpen: (isOpen: boolean) => save({ isOpen }),
    rangeText,
    chooseRange,
    hourText: computed(() => (isUntold.value ? '—' : condition.value.sendTime || AT_ONCE)),
    chooseHour,
    // Only updates what is shown here and sends nothing. Built on `stored`, so it also works
    // before the category has been set up.
    take: (usingTemplate: SmsTemplate) => {
      const category = { ...stored.value, templateId: usingTemplate.templateId }
      settings.data.value = { category, usingTemplate }
    },
  }
}
