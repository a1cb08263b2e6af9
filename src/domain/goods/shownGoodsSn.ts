import { AppContext } from '@/foundation/core/appContext'

/** Some trades do without goods numbers. */
export const shownGoodsSn = (goodsSn = '') => (AppContext.industryConfig.showGoodsSn ? goodsSn : '')
