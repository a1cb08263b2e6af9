import { AppContext } from '@/foundation/core/appContext'
import { passwordDigest } from '@/foundation/core/password'

/** The terminal families, as `androidChannel` names them. */
export const POS_CHANNEL = {
  fuyou: 'fuyousf-Channel',
  box: 'dOdi-Channel',
  shengPay: 'shengPay-Channel',
  shangmi: 'shangmi-Channel',
} as const

/** The `type_code` of each job: for `payActionForFuyou`, and for `payAction` where it has the job. */
export const POS_JOBS = {
  card: { fuyou: '银行卡消费', other: '700001' },
  scan: { fuyou: '扫码消费', other: '700002' },
  refund: { fuyou: '消费撤销', other: '700003' },
  reprint: { fuyou: '打印任意一笔', other: '700006' },
  settle: { fuyou: '微信银行卡结算', other: undefined },
  manage: { fuyou: '系统管理', other: undefined },
} as const

export type PosJob = keyof typeof POS_JOBS

/** Keeps staff out of the terminal's system management. It differs by account and by day. */
export const posPasswordOfToday = () =>
  passwordDigest(`${AppContext.mainUserInfo?.id}:${new Date().getDate()}`).slice(0, 6)
