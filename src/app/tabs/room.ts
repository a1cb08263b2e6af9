/*
 * Names the tabs' screens, each with the right it needs and a component that is imported on
 * demand. Both statistics names share one entry, so they cannot drift apart.
 */
import type { Room } from '@/foundation/platform'

const statistics = {
  load: () => import('./statistics/StatisticsTab.vue'),
  right: 'totalSaleReport',
} as const

export default {
  screens: {
    'eventmenu.salesTab': { load: () => import('./sales/SalesTab.vue'), right: 'sale' },
    'eventmenu.statisticsTab': statistics,
    'eventmenu.statisticsTabNew': statistics,
  },
} satisfies Room
