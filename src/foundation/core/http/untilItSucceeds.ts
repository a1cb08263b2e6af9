/** All who ask share one load. After a failure, or after `forget`, the next one starts it anew. */
export function untilItSucceeds<Result>(load: () => Promise<Result>) {
  let current: Promise<Result> | undefined
  const forget = () => void (current = undefined)

  function loaded(): Promise<Result> {
    const attempt = (current ??= load())
    attempt.catch(() => current === attempt && forget())
    return attempt
  }

  return { loaded, forget }
}
