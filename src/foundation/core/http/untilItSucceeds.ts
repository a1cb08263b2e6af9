/** All who ask share one load. After a failure, or after `forget`, the next one starts it anew. */
export function untilItSucceeds(load: () => Promise<void>) {
  let current: Promise<void> | undefined
  const forget = () => void (current = undefined)

  function loaded(): Promise<void> {
    const attempt = (current ??= load())
    attempt.catch(() => current === attempt && forget())
    return attempt
  }

  return { loaded, forget }
}
