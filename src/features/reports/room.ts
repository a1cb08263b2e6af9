import type { Room } from '@/foundation/platform'
import { overviewScreens } from './overviewScreens'
import { shiftScreens } from './shifts/screens'

export default { screens: { ...overviewScreens, ...shiftScreens } } satisfies Room
