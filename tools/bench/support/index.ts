export { expect, test } from '../../../e2e/support/test'
export { measureLongList } from './longList'
export { FRAME, heapSize, medians, report, slowDown } from './measure'
export { scanToPainted, tapToPainted, typeToPainted } from './timing'
