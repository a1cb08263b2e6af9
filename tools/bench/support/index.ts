export { expect, test } from '../../../e2e/support/test'
export { measureLongList } from './longList'
export { FRAME, heapSize, median, medians, report, slowDown } from './measure'
export { fling, tapToPainted, typeToPainted } from './timing'
