// The cloud keeps a switch as 1 or 0, or as their text. One that it did not tell is neither on nor off.

type SentFlag = number | string | boolean | null | undefined

export const isOn = (flag: SentFlag) => (flag == null ? undefined : Number(flag) === 1)

/** How a switch reads: as nothing while it is not told. */
export function flagText(flag: SentFlag, on: string, off: string) {
  const choice = isOn(flag)
  return choice === undefined ? '' : choice ? on : off
}

export function toFlag(choice?: boolean) {
  if (choice === undefined) return undefined
  return choice ? 1 : 0
}

/** Whether a record was taken out of use by its `status`. One that does not tell it is in use. */
export const isStopped = ({ status }: { status?: number | null }) => !isOn(status ?? 1)
