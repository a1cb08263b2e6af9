import { AppContext } from '@/foundation/core/appContext'
import { currentState, isDialogOpen } from '@/foundation/platform'
import { currentVisit } from '@/foundation/platform/visits'

/** Home is shown with nothing over it, such as its search. So what nobody asked for may come up. */
export const isHomeFree = () =>
  currentState() === 'eventmenu.main' &&
  !AppContext.isLocked &&
  !currentVisit()?.windows.length &&
  !isDialogOpen()
