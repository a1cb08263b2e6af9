const DAY_OF_RETURN = 8

/** A closed invitation to open scan-to-pay comes back on the 8th of each month. */
export function isAutoOpenScanPayTips(closedAt?: number, now = new Date()): boolean {
  const returnsAt = new Date(now.getFullYear(), now.getMonth(), DAY_OF_RETURN).getTime()
  return now.getTime() >= returnsAt && (!closedAt || closedAt <= returnsAt)
}
