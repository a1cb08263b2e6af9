import type { StepKind } from '@/foundation/widgets'

/** The kinds of period that the overviews offer, with the code that their requests send. */
export const PERIOD_CODES: Partial<Record<StepKind, number>> = {
  day: 1,
  week: 2,
  month: 3,
  year: 4,
  range: 0,
}

export const PERIOD_KINDS = Object.keys(PERIOD_CODES) as StepKind[]

/** A kind that was kept on the device, if it is one that is offered. */
export const keptKind = (kept: unknown) => PERIOD_KINDS.find((kind) => kind === kept)
