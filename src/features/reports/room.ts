import type { Room } from '@/foundation/platform'
import { shiftScreens } from './shifts/screens'

export default { screens: { ...shiftScreens } } satisfies Room
