/*
 * Edits a delivery company with its net points, sender and waybill settings. The loaded document
 * seeds the drafts; `carrier`, `hasWaybills` and `isCainiao` follow from `company`, and when
 * `isCainiao` turns on, `useCainiao` checks the authorisation and writes into the same object.
 * Saving lays the draft over what is stored by then, sends it and reports the id. The form is
 * marked saved before the screen goes back, so that the guard finds no unsaved work.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import {
  getCompanyDocument,
  getExpressCompanies,
  saveCompanyDocument,
} from '@/domain/documents/delivery/api'
import {
  issuesWaybills,
  pickExpressCompany,
  removeCompany,
} from '@/domain/documents/delivery/companies'
import {
  type CompanyDocument,
  DeliveryTypes,
  type NetPoint,
} from '@/domain/documents/delivery/types'
import {
  defineWindow,
  keepBothInParts,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { showMenu, useForm, useUnsavedGuard } from '@/foundation/widgets'
import { pickSender } from '../pickers/senders'
import { type CompanyDraft, type LoadedCompany, senderOf } from './loadCompany'
import { useCainiao } from './useCainiao'

const openNetPointWindow = defineWindow(() => import('./NetPointWindow.vue'))

/** A template belongs to the carrier and the network that offer it. */
const WAYBILL_SETTING = [
  'deliveryType',
  'logisticsCompanyId',
  'orderOnlineType',
  'cainiaoAddrsDetails',
  'printTemplateUrl',
  'printTemplateName',
] as const

/** Some replies have the net points within the company. */
function partsOf({ deliveryCompany, netPoints }: CompanyDocument) {
  const { netPoints: inside, ...record }: CompanyDraft & { netPoints?: NetPoint[] } =
    deliveryCompany
  // Net points beside the company win over those within it.
  return { record, netPoints: netPoints ?? inside }
}

interface Outcomes {
  saved(id?: number): void
  changeToAdd(): void
}

export function useCompanyEditor(loaded: LoadedCompany, outcomes: Outcomes) {
  const { document } = loaded
  const screen = useScreen<'eventmenu.deliveryCompanyEdit'>()
  const { record, netPoints: storedPoints } = partsOf(document)
  // The default network is part of the opened state, which later serves as the base of the merge,
  // so filling it in does not look like a change by the user.
  const opened: CompanyDraft = {
    ...record,
    orderOnlineType: record.orderOnlineType ?? DeliveryTypes.CAINIAO,
  }
  const company = reactive({ ...opened })
  const netPoints = ref([...(storedPoints ?? [])])
  const sender = shallowRef(loaded.sender)
  const form = useForm()
  const { saving, run } = useSave()
  const { isDirty, markSaved } = useUnsavedGuard(() => [company, netPoints.value, sender.value?.id])

  /** Absent while they could not be read. */
  const carriers = shallowRef(loaded.carriers)
  // Undefined when no carrier is linked, and also while the list is absent.
  const carrier = computed(() =>
    carriers.value?.find(({ id }) => id === company.logisticsCompanyId),
  )
  const hasWaybills = computed(() => issuesWaybills(company))
  const isCainiao = computed(
    () => hasWaybills.value && company.orderOnlineType === DeliveryTypes.CAINIAO,
  )
  const cainiao = useCainiao(company, async () => {
    // The list is read again only if it is still absent. `carrier` is computed from it, so the
    // next line already sees the new list.
    carriers.value ??= await getExpressCompanies()
    return carrier.value?.cainiaoCode
  })

  /** What the check itself changes is not the user's work, and no reason to hold her back. */
  async function checkAuthorisation() {
    // These are fields that the check does not write. If the form was clean and they are the same
    // after the wait, cleared choices or a new template name count as saved. A name typed during
    // the wait keeps the form unsaved.
    const own = () => JSON.stringify([company.name, company.logisticsCompanyId, netPoints.value])
    const [wasDirty, before] = [isDirty.value, own()]
    await cainiao.check()
    if (!wasDirty && own() === before) markSaved()
  }
  watch(isCainiao, (is) => is && checkAuthorisation(), { immediate: true })
  screen.on('REFRESHER_AUTH_CAI_NIAO_STATE', () => {
    // A hidden screen or another kind of waybill ignores the event.
    if (screen.isShown.value && isCainiao.value) return checkAuthorisation()
  })

  /** A second tap on the linked one unlinks it. */
  async function chooseCarrier() {
    const tapped = await pickExpressCompany(company.logisticsCompanyId)
    if (!tapped) return
    // With carrier 5 linked, a tap on 5 gives null and a tap on 7 gives 7. Either way the address
    // and the template of the former carrier no longer fit.
    company.logisticsCompanyId = tapped.id === company.logisticsCompanyId ? null : tapped.id
    if (company.orderOnlineType === DeliveryTypes.CAINIAO) cainiao.clearChoices()
  }

  async function chooseSender() {
    // Leaving the picker without a choice keeps the present sender.
    sender.value = (await pickSender({ selected: sender.value?.id })) ?? sender.value
  }
  screen.onStale('deliverySenders', async () => {
    const id = sender.value?.id
    const now = await senderOf(id)
    // The user may have picked another sender during the request; then the answer is dropped.
    if (id === sender.value?.id) sender.value = now
  })

  // Without a `place` the index is one past the last, so the result is appended: with two points,
  // index 2 opens without a point and is then filled.
  async function editNetPoint(place = netPoints.value.length) {
    const edited = await openNetPointWindow({ point: netPoints.value[place] })
    if (edited) netPoints.value[place] = edited
  }

  /** A colleague may have changed the company since it was opened. */
  async function toStore(edited: CompanyDocument): Promise<CompanyDocument> {
    // A new company has nothing stored to merge with.
    if (!company.id) return edited
    const document = await whileHere(getCompanyDocument(company.id))
    const stored = partsOf(document)
    const points = { netPoints: stored.netPoints }
    const { lay, ask } = keepBothInParts()
    // The merge gets three states: what is stored now, what was opened and what was edited. The
    // fresh document is spread first, so its other fields survive. `WAYBILL_SETTING` is handed
    // over as one group because a template makes sense only with its own carrier and network.
    const whole = {
      ...document,
      ...lay(points, { netPoints: storedPoints }, { netPoints: edited.netPoints }, [], record),
      deliveryCompany: lay(stored.record, opened, edited.deliveryCompany, [WAYBILL_SETTING]),
    }
    // Has to finish before the document is returned, as the caller sends it straight away.
    await ask()
    return whole
  }

  const save = () =>
    form.validate() &&
    run(async (ticket) => {
      // The chosen sender is written only for a company that issues waybills; otherwise
      // `deliverySenderId` stays as it was.
      const deliveryCompany = {
        ...company,
        name: company.name.trim(),
        ...(hasWaybills.value && sender.value && { deliverySenderId: sender.value.id }),
      }
      // An empty array is truthy, so a list whose points were all removed is still sent as empty.
      // Only a company that came without a list and still has no points skips this.
      const hasPoints = storedPoints || netPoints.value.length > 0
      const sent = {
        ...document,
        deliveryCompany,
        ...(hasPoints && { netPoints: netPoints.value }),
      }
      // The id from the reply comes first; an edited company falls back on the one it had.
      outcomes.saved((await saveCompanyDocument(await toStore(sent), ticket)) ?? company.id)
      markSaved()
      toastShow('保存成功', { duration: 'short' })
      await screen.back()
    })

  async function remove(id: number) {
    if (!(await removeCompany(id, '您确认要删除该物流？'))) return
    // Unsaved changes to a deleted company are worth no question on the way out.
    markSaved()
    await screen.back()
  }

  async function changeToAdd() {
    const options = { buttons: ['继续编辑', '放弃修改'], danger: true } as const
    if (isDirty.value && !(await showConfirm('修改的内容还未保存，确定离开吗？', options))) return
    outcomes.changeToAdd()
  }

  const openMenu = (tap: Event, id: number) =>
    showMenu(tap, [
      { text: '新增物流', icon: 'plus', run: changeToAdd },
      { text: '删除', icon: 'delete-o', danger: true, run: () => remove(id) },
    ])

  return {
    company,
    netPoints,
    sender,
    carrier,
    hasWaybills,
    isCainiao,
    cainiao: reactive(cainiao),
    chooseCarrier,
    chooseSender,
    editNetPoint,
    openMenu,
    saving,
    save,
  }
}
