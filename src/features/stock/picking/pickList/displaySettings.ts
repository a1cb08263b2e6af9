/*
 * Works out, for the two tabs of a pick source, which filter entries and which row details are
 * shown, and opens the window where the user changes them. Built-in defaults are passed together
 * with a type name to the stored settings, and what comes back feeds both a set of shown keys per
 * tab and the edit window. Saving writes to the same store, so `shows` and the window draw on one
 * state.
 */
import { computed } from 'vue'
import { recordsOf, shownFields } from '@/domain/reporting/rules/fieldSettings'
import { useFieldSettings } from '@/domain/reporting/useFieldSettings'
import { defineWindow, reportFailure } from '@/foundation/platform'
import type { DisplayFields, DisplayKind, PickStage } from '../types'
import type { PickSource } from './sources'

const openDisplayWindow = defineWindow(() => import('./DisplayWindow.vue'))

const on = (key: string, name: string) => ({ key, name, shown: true })
const off = (key: string, name: string) => ({ key, name, shown: false })

/** The keys of the filter entries are those of the filters that they edit. */
const OUT_LIST_ATTRS = {
  storeOutListFilter: [
    ...[on('routes', '线路'), on('storehouse', '仓库'), on('pickingStatus', '拣货状态')],
    ...[on('orderNo', '单号'), on('client', '客户'), on('tags', '客户标签')],
    ...[on('saler', '销售员'), on('handler', '制单人'), on('distributionUser', '配货员')],
    ...[on('store', '门店'), on('remarkKey', '备注')],
    ...[on('orderSource', '单据来源'), on('printStatus', '打印状态')],
  ],
  storeOutListAttrs: [
    ...[on('viewGoods', '商品明细'), on('clientAddress', '客户地址'), on('distance', '距离')],
    ...[on('storehouseName', '仓库'), off('logisticsRouteNames', '线路')],
    ...[off('salerName', '销售员'), off('handlerName', '制单人')],
    ...[off('distributionUserName', '配货员'), off('printCounts', '打印次数')],
    off('orderRemark', '单据备注'),
  ],
}

const KINDS: DisplayKind[] = ['storeOutListFilter', 'storeOutListAttrs']

/** Which filter entries each tab offers, and what its rows tell. */
export function useDisplaySettings(source: PickSource) {
  // Prefix and kind together name one stored group, such as `woutPick_storeOutListFilter`, so each
  // tab of each source keeps settings of its own.
  const typeOf = (stage: PickStage, kind: DisplayKind) => `${source[stage].prefix}_${kind}`
  const stored = useFieldSettings(
    (['pending', 'done'] as const).flatMap((stage) => KINDS.map((kind) => typeOf(stage, kind))),
  )
  // Set once, when the first read ends. It stays true after the first save has created records, so
  // the default of the remark does not flip during the same visit. If the read fails it stays
  // false.
  let isFirstUse = false
  stored.read().then(() => (isFirstUse = !stored.hasRecords.value), reportFailure)

  function fieldsOf(stage: PickStage): DisplayFields {
    // The list's default for the remark is off. It turns on for the done tab alone, and there only
    // for a user without records at the start or now.
    const showsRemark = stage === 'done' && (isFirstUse || !stored.hasRecords.value)
    const of = (kind: DisplayKind) =>
      stored.of({
        type: typeOf(stage, kind),
        fields: OUT_LIST_ATTRS[kind].map((field) =>
          field.key === 'orderRemark' ? { ...field, shown: showsRemark } : field,
        ),
      })
    return {
      storeOutListFilter: of('storeOutListFilter'),
      storeOutListAttrs: of('storeOutListAttrs'),
    }
  }

  // Filters and row details share one set, so a key must not occur in both lists with different
  // meanings: hence `storehouse` for the filter and `storehouseName` for the row.
  const keysOf = (stage: PickStage) =>
    computed(
      () => new Set(shownFields(Object.values(fieldsOf(stage)).flat()).map(({ key }) => key)),
    )
  const shown = { pending: keysOf('pending'), done: keysOf('done') }

  return {
    shows: (stage: PickStage, key: string) => shown[stage].value.has(key),
    edit: (stage: PickStage) =>
      openDisplayWindow({
        fields: fieldsOf(stage),
        // Writes both kinds of this stage; the other tab's types are not among the records.
        save: (edited: DisplayFields) =>
          stored.save(KINDS.flatMap((kind) => recordsOf(typeOf(stage, kind), edited[kind]))),
      }),
  }
}
