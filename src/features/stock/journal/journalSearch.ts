/*
 * Holds the journal's search conditions and turns them into the query of a page request. Each
 * condition lives in its own ref, set by its chooser, by a scanned code or by the goods the screen
 * was opened with. The computed fields join the offered keys with their text, chooser and the part
 * they send, and query merges those parts with the period. Since only offered fields are joined, a
 * hidden condition keeps its value but is not sent.
 */
import { computed, shallowRef } from 'vue'
import { getEnabledStockStorehouses } from '@/domain/company/api'
import { pickSaler } from '@/domain/company/pickers/salers'
import type { Saler } from '@/domain/company/types'
import { getGoodsByBarCode } from '@/domain/goods/pickers/goods'
import type { NamedGoods } from '@/domain/goods/types/list'
import { getOffsetDayBegin } from '@/foundation/core/time/dates'
import { toastShow, useScreen } from '@/foundation/platform'
import { useScanner } from '@/foundation/services'
import { chooseOption, type Option, presetPeriod } from '@/foundation/widgets'
import { chooseGoods } from '../queries/chooseGoods'
import { BUSINESS_OPTIONS } from '../queries/shown'
import { inUserConfig, useStorehouseChoice } from '../queries/storehouseChoice'
import type { SEARCH_FIELDS } from './fields'

type SearchKey = (typeof SEARCH_FIELDS.fields)[number]['key']

/** What the journal is narrowed by. A field that is not among the offered ones narrows nothing. */
export function useJournalSearch(
  offered: () => { key: SearchKey; label: string }[],
  /** Also for goods that were sought before: they may have moved since. */
  onScanned: () => unknown,
) {
  const given = useScreen<'eventmenu.goodStoreQuery'>().params.goods
  const period = shallowRef(presetPeriod('last30Days'))
  const goods = shallowRef<NamedGoods | undefined>(given)
  const businessItem = shallowRef<Option<number>>()
  const handler = shallowRef<Saler>()
  const storehouse = useStorehouseChoice({
    offered: getEnabledStockStorehouses,
    memory: inUserConfig('goodsStoredRecordList.depot'),
  })
  // Goods handed to the screen also decide the warehouse: without a storehouseId the choice is
  // emptied. When no goods are given, the choice is left to useStorehouseChoice.
  if (given) storehouse.set(given.storehouseId ? { id: given.storehouseId, name: '' } : undefined)

  useScanner(async (code) => {
    // A failed request becomes null, so that it gets its own message and leaves the goods sought
    // before in place.
    const found = await getGoodsByBarCode(code).catch(() => null)
    if (!found) {
      toastShow(found === null ? '扫码获取商品信息失败' : '找不到指定条码商品信息')
      return
    }
    goods.value = found
    await onScanned()
  })

  async function chooseBusinessItem() {
    const options = [{ value: 0, text: '全部' }, ...BUSINESS_OPTIONS]
    const chosen = await chooseOption('业务类型', options, businessItem.value?.value ?? 0)
    // The entry for "all" has the value 0 and is stored as undefined, so no businessItem value is
    // sent. Leaving the chooser without an answer changes nothing.
    if (chosen) businessItem.value = chosen.value ? chosen : undefined
  }

  async function chooseHandler() {
    const chosen = await pickSaler({
      title: '选择操作人',
      first: [{ val: 0, text: '全部' }],
      selectedId: handler.value?.val ?? 0,
      ofCompany: true,
    })
    if (chosen) handler.value = chosen.val ? chosen : undefined
  }

  const fields = computed(() => {
    const all = {
      storehouseId: {
        text: storehouse.chosen.value?.name,
        choose: storehouse.choose,
        sent: { storehouseId: storehouse.chosen.value?.id ?? null },
      },
      goodsSn: {
        text: goods.value?.name,
        choose: (tap: Event) => chooseGoods(tap, goods),
        sent: { goodsSn: goods.value?.goodsSn ?? null },
      },
      businessItem: {
        text: businessItem.value?.text,
        choose: chooseBusinessItem,
        sent: { businessItem: businessItem.value?.value },
      },
      handler: {
        text: handler.value?.text,
        choose: chooseHandler,
        sent: { operatorId: handler.value?.val },
      },
    }
    // The order and the labels come from the offered fields, the rest from the entry of the same
    // key.
    return offered().map(({ key, label }) => ({ key, label, ...all[key] }))
  })

  function query(): object {
    const days = {
      updateTimeBegin: new Date(period.value.begin),
      updateTimeEnd: getOffsetDayBegin(period.value.end, 1),
    }
    // Writes into days, which is new on each call, so no earlier query is altered. An offered
    // warehouse without a choice is sent as null, one that is not offered adds no key.
    return Object.assign(days, ...fields.value.map(({ sent }) => sent))
  }

  return { period, fields, query, checkStorehouse: storehouse.checkedId }
}
