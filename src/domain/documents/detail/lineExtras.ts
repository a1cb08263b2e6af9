import type { SerialFromType } from '@/domain/lines/serialNoApi'
import type { Tone } from '@/foundation/widgets'

/** What a kind shows at its lines besides quantity, price, batch and remark. */
export interface LineExtras<Line> {
  tag?: (line: Line) => { text: string; tone: Tone } | false
  note?: (line: Line) => string | false
  /** Makes the goods' picture a button. */
  showPictures?: (line: Line) => unknown
  showsLocations?: boolean
  serialNos?: { ordersSn: string; type: SerialFromType; rows: readonly { goodsSn?: string }[] }
}
