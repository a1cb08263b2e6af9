import { computed, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toDayjs } from '@/foundation/core/time/dates'
import { showAlert, toastShow } from '@/foundation/platform'
import { pickDate } from '@/foundation/widgets'
import { getStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import { setting } from '@/domain/company/settings'
import type { Storehouse } from '@/domain/company/types'
import { businessTimeRange, checkBusinessTime } from '../rules/businessTime'
import type { EditedDocument, EditedHeader } from './types'

/** What it takes of a document, so that an editor without the other shared parts can use it. */
interface Headed extends Pick<EditedDocument, 'booked' | 'log'> {
  kind: { texts: { noDepot: string } }
  opening: { lists: { allDept: Storehouse[] } }
  header: Pick<EditedHeader, 'depotId' | 'businessTime'>
}

interface HeadingOptions {
  mayDateAhead?: boolean
  depotTitle?: string
  /** The warehouse chooser leads to the list of warehouses. */
  leadsToList?: boolean
}

/** The warehouse and the business date. */
export function useHeading(
  { kind, opening, header, booked, log }: Headed,
  { mayDateAhead = false, depotTitle, leadsToList = true }: HeadingOptions = {},
) {
  const allDept = shallowRef(opening.lists.allDept)
  const depot = computed(() => allDept.value.find(({ id }) => id === header.depotId))
  const depotName = computed(() => depot.value?.name ?? booked?.depotName)

  async function chooseDepot() {
    if (booked) return toastShow('改单不允许修改仓库')
    if (allDept.value.length === 0) return showAlert(kind.texts.noDepot)
    const chosen = await pickStorehouse({
      title: depotTitle,
      selectedId: header.depotId,
      leadsToList,
    })
    if (leadsToList) allDept.value = await getStorehouses().catch(() => allDept.value)
    if (chosen) header.depotId = chosen.id
  }

  async function chooseBusinessDate() {
    const now = Date.now()
    const dating = {
      daysBack: setting('editOrderTimeEarlerLimit'),
      mayBackdate: getUserAccResource('changeBusinessTime'),
      mayDateAhead,
    }
    const { earliest, latest } = businessTimeRange(now, dating)
    const limits = { minDate: toDayjs(earliest).startOf('day').valueOf(), maxDate: latest }
    const picked = await pickDate({ title: '业务日期', date: header.businessTime, ...limits })
    if (!picked || toDayjs(picked).isSame(header.businessTime, 'day')) return
    const midnight = toDayjs(now).startOf('day').valueOf()
    const time = toDayjs(picked).startOf('day').valueOf() + (now - midnight)
    const objection = checkBusinessTime(time, now, dating)
    log('选择业务日期', {
      changeBusinessTime: dating.mayBackdate,
      picked: time,
      midnight,
      former: header.businessTime,
    })
    if (objection) toastShow(objection)
    else header.businessTime = time
  }

  return { depot, depotName, chooseDepot, chooseBusinessDate }
}

export type Heading = ReturnType<typeof useHeading>
