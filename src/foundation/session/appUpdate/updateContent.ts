import { isRecord } from '@/foundation/core/keyValueStore'

export interface UpdateLine {
  string: string
  /** It stands out. */
  mark: boolean
}

/** What has changed, from a list of lines or, as the App Store gives it, one text. */
export function readUpdateContent(sent: unknown): UpdateLine[] {
  return [sent].flat().flatMap((line) => {
    const { string, mark } = isRecord(line) ? line : { string: line, mark: false }
    return typeof string === 'string' && string ? { string, mark: Boolean(mark) } : []
  })
}
