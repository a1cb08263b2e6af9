import { computed, shallowRef, watch } from 'vue'
import { showAlert, toastShow } from '@/foundation/platform'
import { onNewDay } from '@/foundation/widgets'
import { forgetStorehouses, getStorehouses } from '@/domain/company/api'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import type { Storehouse } from '@/domain/company/types'
import type { LineStore } from '@/domain/lines/store/lineStore'
import { pickBusinessDate } from './businessDate'
import type { EditedDocument, EditedHeader } from './types'

/** What it takes of a document, so that an editor without the other shared parts can use it. */
interface Headed extends Pick<EditedDocument, 'booked' | 'log'> {
  /** More than one where it lists its goods apart. */
  store: Pick<LineStore, 'sums'> | Pick<LineStore, 'sums'>[]
  kind: { texts: { noDepot: string } }
  opening: { lists: { allDept: Storehouse[] } }
  header: Pick<EditedHeader, 'depotId' | 'businessTime' | 'followsClock'>
}

interface HeadingOptions {
  mayDateAhead?: boolean
  depotTitle?: string
  /** The warehouse chooser leads to the list of warehouses. */
  leadsToList?: boolean
  /** Why the warehouse is settled, if so. */
  depotLock?: string
  /** The warehouses that the document may name. Those of the user's shops unless given. */
  getDepots?: () => Promise<Storehouse[]>
}

/** The warehouse and the business date. */
export function useHeading(
  { kind, opening, store, header, booked, log }: Headed,
  {
    mayDateAhead = false,
    depotTitle,
    leadsToList = true,
    depotLock,
    getDepots = getStorehouses,
  }: HeadingOptions = {},
) {
  const allDept = shallowRef(opening.lists.allDept)
  const depot = computed(() => allDept.value.find(({ id }) => id === header.depotId))
  const depotName = computed(() => depot.value?.name ?? booked?.depotName)

  async function chooseDepot() {
    if (booked) return toastShow('改单不允许修改仓库')
    if (depotLock) return toastShow(depotLock)
    if (allDept.value.length === 0) return showAlert(kind.texts.noDepot)
    const chosen = await pickStorehouse({
      title: depotTitle,
      selectedId: header.depotId,
      leadsToList,
    })
    if (!chosen) return
    // She may have added this one since the editor was opened.
    allDept.value = await getDepots().catch(() => allDept.value)
    header.depotId = chosen.id
  }

  /**
   * After a refused save. A warehouse that is not offered any more leaves the document, which takes
   * no other unasked. A sold one keeps its own.
   */
  async function readDepotsAgain(): Promise<string | undefined> {
    if (booked || depotLock) return undefined
    forgetStorehouses()
    const before = depot.value
    allDept.value = await getDepots()
    if (!before || depot.value) return undefined
    header.depotId = undefined
    return `仓库【${before.name}】已停用或不再可用，请重新选择仓库。`
  }

  async function chooseBusinessDate() {
    const picked = await pickBusinessDate(header.businessTime, { mayDateAhead, log })
    if (picked) Object.assign(header, { businessTime: picked, followsClock: false })
  }

  const isEmpty = () => [store].flat().every(({ sums }) => sums.lineCount === 0)
  /** A document that waits over midnight for its first goods would book them to yesterday. */
  function followClock() {
    if (header.followsClock && isEmpty()) header.businessTime = Date.now()
  }
  if (header.followsClock) {
    onNewDay(followClock)
    watch(isEmpty, followClock)
  }

  return { depot, depotName, chooseDepot, readDepotsAgain, chooseBusinessDate }
}

export type Heading = ReturnType<typeof useHeading>
