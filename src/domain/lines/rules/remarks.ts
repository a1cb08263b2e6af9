import { isPicked } from './lines'
import type { OrderLine } from './types'

/** The lines that a common remark is for: the picked ones, or all while none is picked. */
export function remarkedLines(lines: readonly OrderLine[]): readonly OrderLine[] {
  return lines.some(isPicked) ? lines.filter(isPicked) : lines
}

export function remarkSummary(lines: readonly OrderLine[]) {
  const reference = lines[0]?.remark ?? ''
  const isComRemark = lines.every((line) => line.remark === reference)
  return {
    isComRemark,
    comRemark: isComRemark ? reference : '',
    notSetRemarkNum: lines.filter((line) => !line.remark).length,
  }
}
