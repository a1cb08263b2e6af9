import type { Room } from '@/foundation/platform'
import { hideUnusedEntrances } from './entrances'

export default { afterLogin: [hideUnusedEntrances] } satisfies Room
