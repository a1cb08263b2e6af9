/**
 * The choices for `visitType`: 1 in person, 2 by phone.
 */
export const VISIT_TYPES = [
  { value: 1, text: '上门拜访' },
  { value: 2, text: '电话回访' },
]
