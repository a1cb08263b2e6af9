import { computed, ref } from 'vue'
import { batchPrint } from '@/domain/printing/batchPrint'
import { goByName, markStale, useScreen } from '@/foundation/platform'
import {
  type FilterField,
  type MenuItem,
  type PeriodRules,
  useFilters,
  usePagedList,
  useSelection,
  type WithGaps,
} from '@/foundation/widgets'
import type { DocumentPage } from '../documentApi'
import type { DocumentKind } from '../kinds'
import type { DocumentStatus } from '../rules/savedDocuments'
import { LIST_STATE, ORDER_STATE } from '../types'
import { type DocumentFilters, type ListParty, periodRules, sharedQuery } from './listFilters'

/** A row of the list with its texts ready, so that a fling has nothing to work out. */
export interface ListedDocument {
  ordersSn: string
  state: number
  /** Its party, or the way of its goods. */
  title: string
  status?: DocumentStatus
  /** The two lines under the title. */
  facts: [string, string]
  /** Its amount, or for a kind without money its quantity. */
  figure: string
  /** Under the figure, such as what is still owed. */
  figureNote?: { text: string; owed?: boolean }
  printCounts?: number
}

interface ListPlan<Row, Filters> {
  kind: DocumentKind
  /** The value of `state` for each tab. Those of `stateTabs` unless given. */
  tabs?: { value: number; text: string }[]
  firstTab?: number
  firstKeyword?: string
  /** The panel. What its fields do not name keeps its default. */
  fields: WithGaps<FilterField<Filters>>
  defaults: () => Filters
  /** The kind's own rules for the period, as given to `periodFilter`. */
  period?: PeriodRules
  /** Stands above the list as well as in the panel. */
  party?: { label: string; pick: (current?: ListParty) => Promise<ListParty | undefined> }
  /** The conditions that are the kind's own, its party among them. */
  query: (filters: Filters) => object
  load: (query: object) => Promise<DocumentPage<Row>>
  /** Where a row leads when that is not plain, and what more its screen is given. */
  route?: (row: Row) => { editor?: string; params?: object }
}

export const stateTabs = ({ texts }: DocumentKind) => [
  { value: LIST_STATE.notRevoked, text: '有效' },
  { value: ORDER_STATE.sold, text: texts.booked },
  { value: ORDER_STATE.draft, text: '草稿' },
  { value: ORDER_STATE.revoked, text: '已撤销' },
  { value: LIST_STATE.all, text: '全部' },
]

/** What a tab holds. Its own name may be a noun, as that of the drafts, or say how its documents are. */
function nameOfTab(tab: string, documents: string) {
  if (tab === '草稿') return tab
  return /^[已待]|中$/.test(tab) ? `${tab}的${documents}` : documents
}

/** The saved documents of one kind. `DocumentList` shows it. */
export function useDocumentList<Row extends ListedDocument, Filters extends DocumentFilters>(
  plan: ListPlan<Row, Filters>,
) {
  const { kind, tabs = stateTabs(kind), party } = plan
  const screen = useScreen()
  const tab = ref(plan.firstTab ?? tabs[0]?.value ?? LIST_STATE.all)
  const keyword = ref(plan.firstKeyword ?? '')
  const filters = useFilters(plan.defaults, () => plan.fields)

  const list = usePagedList({
    query: () => ({
      ...sharedQuery(filters.values.value),
      ...plan.query(filters.values.value),
      state: tab.value || undefined,
      [kind.numberKey]: keyword.value,
    }),
    load: (page, query) => plan.load({ ...query, page }),
    key: (row: Row) => row.ordersSn || undefined,
  })
  const selection = useSelection(list)

  screen.onStale('documents', list.reload)
  screen.on('refreshSaleOrderPrintCounts', () => {
    const { isShowPrintCounts, printStatus } = filters.values.value
    if (isShowPrintCounts || printStatus !== undefined) markStale('documents')
  })

  /** A draft opens in its editor, any other document in its detail. */
  function open(row: Row) {
    const { editor = kind.states.editor(), params: more } = plan.route?.(row) ?? {}
    const params = { [kind.numberKey]: row.ordersSn, ...more }
    return goByName(row.state === ORDER_STATE.draft ? editor : kind.states.detail, params)
  }

  /** As the panel would: filters that cannot hold beside the changed ones are taken back. */
  function narrow(change: Pick<DocumentFilters, 'period' | 'party'>) {
    const excluded = plan.fields.flatMap((field) =>
      field && field.key in change ? (field.excludes ?? []) : [],
    )
    const takenBack = Object.fromEntries(excluded.map((key) => [key, undefined]))
    filters.values.value = { ...filters.values.value, ...takenBack, ...change }
  }

  async function chooseParty() {
    const chosen = await party?.pick(filters.values.value.party)
    if (chosen) narrow({ party: chosen })
  }

  function clearConditions() {
    keyword.value = ''
    filters.reset()
  }

  async function printSelected() {
    const sn = selection.selected.value.map((row) => row.ordersSn)
    if (await batchPrint(kind.orderType, sn)) selection.stop()
  }

  const batchPrintItem: MenuItem = {
    text: '批量打印',
    icon: 'printer',
    right: kind.rights.print,
    run: selection.start,
  }

  return {
    kind,
    tabs,
    tab,
    keyword,
    filters,
    periodRules: periodRules(plan.period),
    partyLabel: party?.label,
    wanted: computed(() =>
      nameOfTab(tabs.find(({ value }) => value === tab.value)?.text ?? '', kind.texts.name),
    ),
    isNarrowed: computed(() => !!keyword.value || filters.count.value > 0),
    list,
    selection,
    batchPrintItem,
    open,
    findByNumber: async (ordersSn: string) =>
      (await plan.load({ [kind.numberKey]: ordersSn })).rows.find(
        (row) => row.ordersSn === ordersSn,
      ),
    tapRow: (row: Row) => (selection.isActive.value ? selection.toggle(row) : open(row)),
    createNew: () => goByName(kind.states.editor()),
    narrow,
    chooseParty,
    clearConditions,
    printSelected,
  }
}

export type DocumentListCtrl<
  Row extends ListedDocument,
  Filters extends DocumentFilters,
> = ReturnType<typeof useDocumentList<Row, Filters>>
