import { AppContext } from '@/core/appContext'

/** Some trades do without goods numbers. */
export const shownGoodsSn = (goodsSn = '') => (AppContext.industryConfig.showGoodsSn ? goodsSn : '')
