import type { PlacedLabel } from '@/foundation/plugins/labelData'
import type { PrintElement } from '@/foundation/plugins/printData'
import type { PrintContext } from '@/domain/printing/layout/receipt'
import type { DocumentRequest } from '@/domain/printing/types'
import type { Call } from '../frame/area'

/** What the stand-in's printers understand. */
export type Commands = PrintElement[] | { labels: PlacedLabel[] }

/** A kind of document that can be printed. Its room brings it. */
export interface Print {
  orderType: number
  name: string
  /** Whether the app is told to ask for finished commands. Cloud printers always get those. */
  isServerBuilt: boolean
  /** The label of each field that its template can choose. */
  fields: Record<string, string>
  /** What the sample shop's template leaves off. Without a template every field prints. */
  leftOff?: string[]
  /** The made-up reply that the app fetches by this name, to preview a template. */
  sample?: { name: string; reply: object }
  /** Checks the user's right, and borrows the app's layout. */
  layOut(context: PrintContext, call: Call, request: DocumentRequest): Commands
}

declare module '../frame/area' {
  interface Area {
    prints?: Print[]
  }
}
