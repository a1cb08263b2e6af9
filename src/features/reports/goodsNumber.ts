import { AppContext } from '@/foundation/core/appContext'

/** The goods' number in a table about goods. Only shops that show such numbers may switch it. */
export const GOODS_NUMBER = {
  key: 'sn',
  text: '货号',
  sorts: true,
  fixed: () => !AppContext.industryConfig.showGoodsSn,
} as const
