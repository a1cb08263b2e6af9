import type { StepKind, SteppedPeriod } from '@/foundation/widgets'

const KINDS: readonly StepKind[] = ['day', 'week', 'month', 'quarter', 'year']

/** The kind that another screen names; a free range when it names none. */
export const stepKindOf = (key?: string): StepKind => KINDS.find((kind) => kind === key) ?? 'range'

/** The period with which another screen leads here, if it does. */
export const handedOver = ({ beginTime, endTime }: { beginTime?: number; endTime?: number }) =>
  beginTime && endTime
    ? ({ kind: 'range', begin: beginTime, end: endTime } satisfies SteppedPeriod)
    : undefined
