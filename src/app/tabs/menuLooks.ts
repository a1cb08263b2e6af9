import squaresFour from '@phosphor-icons/core/duotone/squares-four-duotone.svg?raw'
import {
  clientInfo,
  type Heading,
  MenuType,
  saleBusiness,
} from '@/foundation/core/constants/menuType'
import type { AppFunction } from '@/foundation/session/menu'

const SLATE = { color: '#55657a', background: '#eef1f5' }
const BLUE = { color: '#2b6fdb', background: '#eaf2fe' }
const AMBER = { color: '#c9760a', background: '#fff4e0' }
const VIOLET = { color: '#7156d9', background: '#f1eefe' }
const GREEN = { color: '#1c9463', background: '#e6f7ef' }

const { baseType, brdShopType, marketingType, purchaseType, statisticsType, storeType } = MenuType

/** Functions of one kind share a colour, so that the eye finds them before it reads. */
const KINDS: { tone: typeof SLATE; headings: readonly Heading[] }[] = [
  { tone: BLUE, headings: [saleBusiness] },
  { tone: AMBER, headings: [...baseType.children, ...storeType.children] },
  {
    tone: VIOLET,
    headings: [clientInfo, brdShopType, ...purchaseType.children, ...marketingType.children],
  },
  { tone: GREEN, headings: statisticsType.children },
]

export interface Look {
  drawing: string
  hint?: string
  tone: typeof SLATE
}

/** For what has no place in the function menu. */
export const plainLook = (drawing = squaresFour): Look => ({ drawing, tone: SLATE })

/** How a function is shown. */
export function lookOf({ drawing, hint, heading }: AppFunction): Look {
  const kind = KINDS.find(({ headings }) => headings.includes(heading))
  return { drawing, hint, tone: kind?.tone ?? SLATE }
}
