export const MOST_PER_BATCH = 300

/** What a batch is of all that are sent. The only one needs no words. */
export const batchPart = (sent: number, count: number) =>
  count > MOST_PER_BATCH
    ? `第${sent + 1}至${Math.min(count, sent + MOST_PER_BATCH)}位客户，共${count}位`
    : undefined

/** What the screen says while the batch that begins after `sent` recipients is on its way. */
export function progressText(sent: number, count: number): string {
  if (count <= MOST_PER_BATCH) return '发送中...'
  const isLast = count - sent <= MOST_PER_BATCH
  const range = isLast ? count : `${sent + 1}至${sent + MOST_PER_BATCH}`
  return `正在发送第${range}位客户，请稍后...`
}
