import { offered } from '@/foundation/platform'
import type { ContactImport } from './types'

export const findContactImport = (wanted: ContactImport['type'] = 'client') =>
  offered('contactImports').find(({ type }) => type === wanted)
