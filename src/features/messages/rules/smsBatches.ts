export const MOST_PER_BATCH = 300

/** What the screen says while the batch that begins after `sent` recipients is on its way. */
export function progressText(sent: number, count: number): string {
  if (count <= MOST_PER_BATCH) return '发送中...'
  const isLast = count - sent <= MOST_PER_BATCH
  const range = isLast ? count : `${sent + 1}至${sent + MOST_PER_BATCH}`
  return `正在发送第${range}位客户，请稍后...`
}
