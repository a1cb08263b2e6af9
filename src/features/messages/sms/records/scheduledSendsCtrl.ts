/*
 * Lists the campaigns that are still scheduled, narrows them by period, category and template
 * name, and cancels them one by one. The query is put together from the filters and the name, and
 * getSchedulePlan loads the pages. At most one row has its text unfolded, remembered by its key
 * and not by the row object.
 */
import { ref } from 'vue'
import { identified } from '@/foundation/core/http/identified'
import { showConfirm, toastShow, useSave } from '@/foundation/platform'
import { type RowKey, useFilters, usePagedList } from '@/foundation/widgets'
import { cancelSchedulePlan, getSchedulePlan } from '../campaignApi'
import type { SmsDocument, SmsPlan } from '../types'
import { billFields, periodBounds, usualPeriod, type BillFilters } from './billFilters'

/** The campaigns that wait for their time. */
export function useScheduledSends(document?: SmsDocument) {
  const templateName = ref('')
  /** The one whose text is shown. */
  const showSmsSendRecord = ref<RowKey>()
  const { run } = useSave()
  const filters = useFilters<BillFilters>(
    () => ({ period: usualPeriod() }),
    (draft) => billFields(document, draft, { ofCampaigns: true }),
  )
  const list = usePagedList({
    query: () => {
      const { period, modalItem, categoryItem } = filters.values.value
      return {
        ...periodBounds(period),
        templateName: templateName.value,
        moduleId: modalItem?.id ?? '',
        categoryId: categoryItem?.id ?? '',
      } as const
    },
    load: getSchedulePlan,
    key: ({ id }) => id,
  })

  const cancelTimingSend = (plan: SmsPlan) =>
    run(async () => {
      // Taken before the question is put, so the id that is cancelled belongs to the plan the user
      // is asked about.
      const { id } = identified(plan, 'id')
      const question = `确定取消发送“${plan.templateName}”？`
      if (!(await showConfirm(question, { buttons: ['保留', '取消发送'], danger: true }))) return
      // The service's own answer is what the user reads. The refresh follows, so that the list
      // catches up with the cancellation.
      toastShow(await cancelSchedulePlan(id), { duration: 'short' })
      await list.refresh()
    })

  return {
    templateName,
    filters,
    list,
    showSmsSendRecord,
    toggle: (plan: SmsPlan) => {
      // The key still matches after a refresh has replaced the row objects. Toggling the open row
      // closes it, and toggling another moves the display there.
      const key = list.key(plan)
      showSmsSendRecord.value = showSmsSendRecord.value === key ? undefined : key
    },
    cancelTimingSend,
  }
}
