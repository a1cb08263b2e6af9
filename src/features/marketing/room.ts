import type { Room } from '@/foundation/platform'

export default {
  screens: {},
} satisfies Room
