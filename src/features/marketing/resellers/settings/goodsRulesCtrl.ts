/*
 * Drives the list of goods with their commissions: filtering, switching through useRuleList, and
 * setting commissions for one item, for the ticked ones or for all that the query finds. Each of
 * these three asks in a window first and changes nothing if it is dismissed. The saves share the
 * run of the rule list with its bulk switch. Rows go back whole with their version, so the list
 * and the ticks must both take over what a save returns.
 */
import { ref, watch } from 'vue'
import { brandFilter, categoryFilter } from '@/domain/goods/pickers/filterFields'
import type { FilterCategory } from '@/domain/goods/types/list'
import type { Flag } from '@/domain/lines/rules/types'
import { forEachPage } from '@/foundation/core/http/allPages'
import { defineWindow, toastShow, withSpinner } from '@/foundation/platform'
import { withProgress } from '@/foundation/services'
import { showActions, useFilters, useTicks } from '@/foundation/widgets'
import { type Level, LEVELS } from '../../rules/commissions'
import { getGoodsRules, switchGoods, switchGoodsPage, updateDistributionGoodsBatch } from '../api'
import type { GoodsQuery, JxDistributionGood } from '../types'
import { useRuleList } from './useRuleList'

const openCommissions = defineWindow(() => import('./CommissionWindow.vue'))

const RUN_PAGE_SIZE = 300
const DONE = '商品分佣比例设置成功'

interface GoodsFilters {
  enable: GoodsQuery['enable']
  isOnSale?: Flag
  brand?: { id: number; name: string } | null
  category?: FilterCategory | null
}

const APPLICABLE = [
  { value: '', text: '全部' },
  { value: '1', text: '适用' },
  { value: '0', text: '不适用' },
] as const
const SHELF = [
  { value: 1, text: '已上架' },
  { value: 0, text: '未上架' },
] as const

export function useGoodsRules() {
  const searchKey = ref('')
  const filters = useFilters<GoodsFilters>(
    () => ({ enable: '' }),
    () => [
      { kind: 'chips', key: 'enable', label: '参与分销', options: APPLICABLE },
      { kind: 'chips', key: 'isOnSale', label: '商城', options: SHELF },
      brandFilter('brand'),
      categoryFilter('category'),
    ],
  )

  function query(): GoodsQuery {
    // Picked objects shrink to ids here. A missing brand gives undefined, a missing category an
    // empty string.
    const { enable, isOnSale, brand, category } = filters.values.value
    return {
      enable,
      isOnSale,
      blandId: brand?.id,
      categoryIdsStr: category?.ids ?? '',
      searchKey: searchKey.value,
      _search: searchKey.value !== '',
    }
  }

  const rules = useRuleList<JxDistributionGood, GoodsQuery>({
    kind: 'goods',
    query,
    load: getGoodsRules,
    key: ({ goodsId }) => goodsId,
    switchOne: switchGoods,
    switchPage: switchGoodsPage,
    // Under enable '0', switching the first page on would take its rows out of the result, and the
    // next ones would move up unread. The run therefore also covers goods that this chip hides.
    runQuery: ({ enable: _, ...others }) => others as GoodsQuery,
  })
  const { list, run } = rules
  const ticks = useTicks(list)
  // Each save gives a row a new version, without which the cloud refuses the next one.
  watch(list.rows, (rows) => ticks.add(rows.filter(ticks.has)))

  /** A colleague was faster. Ticked rows that are not listed anew would be refused again. */
  function startAnew() {
    ticks.set([])
    return list.refresh()
  }

  async function settingSingleGood(row: JxDistributionGood) {
    const levels = LEVELS.map(({ key }) => key)
    const entered = await openCommissions({
      title: row.commodityName ?? '',
      levels,
      commissions: row,
    })
    if (!entered) return
    await run(async () => {
      // The entered commissions override those of the row; everything else, its version included,
      // goes back as it was.
      const edited = { ...row, ...entered.commissions }
      const saved = await withSpinner(updateDistributionGoodsBatch([edited], list.refresh))
      toastShow(DONE)
      // If the answer does not hold this item, the listed row stays as it is.
      const stored = saved.find(({ goodsId }) => goodsId === row.goodsId)
      if (stored) list.update(list.key(row), stored)
    })
  }

  /** Asks for one level's commission, and gives goods with it. */
  async function askFor(level: Level, title: string) {
    const entered = await openCommissions({ title, levels: [level], commissions: {} })
    if (!entered) return undefined
    // For oneLevel this is oneLevelInterestRates when a rate was entered, and
    // oneLevelInterestAmount otherwise.
    const field = `${level}Interest${entered.byRate ? 'Rates' : 'Amount'}` as const
    // A field left out of the entry becomes null, which is then written to the goods.
    const value = entered.commissions[field] ?? null
    // Rows are copied, so the list shows the new value only after a save. The level's other
    // commission field is left untouched.
    return (rows: readonly JxDistributionGood[]) => rows.map((row) => ({ ...row, [field]: value }))
  }

  async function settingTicked(level: Level) {
    const withCommission = await askFor(level, '已选择商品')
    if (!withCommission) return
    await run(async () => {
      // Read after the window has closed, so the rows carry the versions known by now.
      const rows = withCommission(ticks.selected.value)
      const saved = await withSpinner(updateDistributionGoodsBatch(rows, startAnew))
      toastShow(DONE)
      for (const row of rows) {
        // Matched by goodsSn here. The first test keeps a row without one from being paired with
        // another that lacks it.
        const stored = saved.find(({ goodsSn }) => goodsSn && goodsSn === row.goodsSn)
        if (stored) list.update(list.key(row), stored)
      }
      ticks.set([])
    })
  }

  async function settingAllGoodsDistribution(level: Level) {
    const withCommission = await askFor(level, '全部商品')
    if (!withCommission) return
    // Fixed before the run, so filters changed meanwhile cannot mix two results.
    const asked = query()
    await run(async () => {
      try {
        await withProgress('分佣信息设置中....', (report) =>
          forEachPage(
            (page) => getGoodsRules(asked, page, RUN_PAGE_SIZE),
            async ({ rows, total }, page) => {
              // No reload for a single page; the finally block refreshes once for the whole run.
              await updateDistributionGoodsBatch(withCommission(rows), () => undefined)
              // Page 3 of 12 reports 0.25. A total of 0 reports 1 and avoids a division by zero.
              report(total ? page / total : 1)
            },
          ),
        )
        toastShow(DONE)
      } finally {
        // Also needed when the run stops halfway: pages saved by then have new versions, and the
        // ticked copies are outdated.
        ticks.set([])
        await list.refresh()
      }
    })
  }

  // The heading is a disabled entry, which lets one menu hold the same level actions twice under
  // different titles.
  const levelActions = (heading: string, set: (level: Level) => unknown) => [
    { text: heading, disabled: true },
    ...LEVELS.map(({ key, text }) => ({ text: `设置${text}分佣`, run: () => set(key) })),
  ]
  const batchOperation = () =>
    showActions([
      ...levelActions('已选择商品', settingTicked),
      ...levelActions('全部商品（包含未选择）', settingAllGoodsDistribution),
    ])

  return { searchKey, filters, ...rules, ticks, settingSingleGood, batchOperation }
}
