import { AppContext } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { currentState, defineWindow } from '@/foundation/platform'
import { currentVisit, type Visit } from '@/foundation/platform/visits'
import { getTutorialsOf } from './api'

const WITHOUT_HELP = ['eventmenu.sub_saleOrderEdit', 'eventmenu.sub_saleOrderDetail']

const openHelp = defineWindow(() => import('./HelpWindow.vue'))

/** The screens whose help is on its way or open. */
const helped = new WeakSet<Visit>()

/** Opens the help of the screen that is shown. When it cannot be fetched, nothing happens. */
export async function showHelpModal(stateName = currentState() ?? ''): Promise<void> {
  const visit = currentVisit()
  const mayShow = () => AppContext.isSignedIn && !AppContext.isLocked && currentVisit() === visit
  if (!visit || helped.has(visit) || !mayShow() || WITHOUT_HELP.includes(stateName)) return
  helped.add(visit)
  try {
    const tutorials = await getTutorialsOf(stateName)
    if (!tutorials || !mayShow()) return
    setAliLog('shakeForHelp', `shakeForHelpIn_${stateName}`)
    await openHelp({ tutorials })
  } finally {
    helped.delete(visit)
  }
}
