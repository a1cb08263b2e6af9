/*
 * Gathers the screens of all areas into one table. Each area keeps its own map, and the spreads
 * merge them by name.
 */
import { clientScreens } from '@/client/screens'
import { commonScreens } from '@/commonModule/screens'
import { financeScreens } from '@/finance/screens'
import { goodDictionaryScreens } from '@/good/dictionaryScreens'
import { goodListScreens } from '@/good/listScreens'
import { goodScreens } from '@/good/screens'
import { homeScreens } from '@/homePage/screens'
import { specScreens } from '@/multSpec/screens'
import type { Screens } from '@/platform'
import { printScreens } from '@/print/screens'
import { orderScreens } from '@/sale/orderScreens'
import { saleScreens } from '@/sale/screens'
import { startupScreens } from '@/startup/screens'

/**
 * Required turns a declared screen that no area supplies into a type error. Should two areas use
 * the same name, the later spread wins.
 */
export const allScreens: Required<Screens> = {
  ...commonScreens,
  ...startupScreens,
  ...homeScreens,
  ...goodScreens,
  ...goodListScreens,
  ...goodDictionaryScreens,
  ...specScreens,
  ...clientScreens,
  ...printScreens,
  ...financeScreens,
  ...saleScreens,
  ...orderScreens,
}
