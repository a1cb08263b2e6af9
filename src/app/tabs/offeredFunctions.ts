import { allFunctions, mayUse } from '@/foundation/session/menu'

/** The functions that have a use in this company, in the order of the menu. */
export const offeredFunctions = () =>
  allFunctions().filter(({ entranceHide, isListed }) => !entranceHide?.() && (isListed?.() ?? true))

/** Those of them that the user may open. */
export const permittedFunctions = () => offeredFunctions().filter(mayUse)
