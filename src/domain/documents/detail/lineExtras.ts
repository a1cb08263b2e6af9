import type { SerialFromType } from '@/domain/lines/serialNoApi'
import type { Tone } from '@/foundation/widgets'
import type { GoodsGroup } from '../rules/savedDocuments'

/** What a kind shows at its lines besides quantity, price, batch and remark. */
export interface LineExtras<Line> {
  tag?: (line: Line) => { text: string; tone: Tone } | false
  note?: (line: Line) => string | false
  /** Makes the goods' picture a button. */
  showPictures?: (line: Line) => unknown
  /** A button below the goods' lines. */
  action?: (group: GoodsGroup<Line>) => { text: string; run(): unknown } | false
  showsLocations?: boolean
  /** The lines' amounts have cents also where prices have none. */
  hasCents?: boolean
  /** They are asked for by the document's number, unless the kind has a view of its own. */
  serialNos?: { rows: readonly { goodsSn?: string }[] } & (
    { ordersSn: string; type: SerialFromType } | { view: (group: GoodsGroup<Line>) => unknown }
  )
}
