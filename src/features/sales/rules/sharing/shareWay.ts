import type { BusinessConfig } from '@/foundation/core/serverConfig'

/** Who registered from here on is asked at each share, until she has chosen. So is one of unknown date. */
const SHARE_CUT_OFF = Date.parse('2021-05-25T23:59:59+08:00')

export const usualShareType = (userCreateTime = SHARE_CUT_OFF) =>
  userCreateTime >= SHARE_CUT_OFF ? 'eachTime' : 'shareOrder'

/** As a web page, as the card of a mini program, or opened in the company's own mini program. */
export type OrderWay = 'web' | 'serviceCard' | 'publicCard'

function chosenWay({ shareElectronicTicket, wxaType }: BusinessConfig): OrderWay | undefined {
  if (shareElectronicTicket === 'web') return 'web'
  if (wxaType === 'wxaType') return 'serviceCard'
  return shareElectronicTicket === 'common' ? 'publicCard' : undefined
}

/** What the main share action does. "released" asks first whether the company has a mini program. */
export function mainShareWay(
  config: BusinessConfig,
  userCreateTime?: number,
): OrderWay | 'ask' | 'invite' | 'released' {
  const orderShareType = config.orderShareType || usualShareType(userCreateTime)
  if (orderShareType === 'eachTime') return 'ask'
  if (orderShareType === 'shareTavrel') return 'invite'
  return chosenWay(config) ?? 'released'
}

/** What "直接分享单据" does. "own" opens the company's mini program without asking for its state. */
export const directShareWay = (config: BusinessConfig): OrderWay | 'own' =>
  chosenWay(config) ?? 'own'
