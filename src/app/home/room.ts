import type { Room } from '@/foundation/platform'
import { loadAhead } from '@/foundation/platform/loadOnDemand'
import HomeMain from './main/HomeMain.vue'

// Nearly every start ends here, so home comes with the app and not on demand.
const loadHome = async () => ({ default: HomeMain })

void loadAhead(loadHome)

export default {
  screens: {
    'eventmenu.main': { load: loadHome },
    'eventmenu.mainUserDefined': { load: () => import('./functions/AllFunctions.vue') },
  },
} satisfies Room
