/*
 * Starts the shell in the page's root with its three apps. The empty `baseroute` matches every
 * hash, so the main app loads at once, and stays in step when a hash such as "#/print/label"
 * brings in another app too.
 */
import { openPage } from './shell/page'
import { startShell } from './shell/shell'

void openPage((root) =>
  startShell(root, {
    mainApp: { baseroute: '', load: async () => (await import('./mainApp')).mountMainApp },
    subApp: {
      baseroute: '/sub',
      // The import stands inside `load`, so the module is fetched only when the shell calls it.
      load: async () => (await import('./subApps/secondApp')).mountSecondApp,
    },
    printSubApp: {
      baseroute: '/print',
      load: async () => (await import('./subApps/printApp')).mountPrintApp,
    },
  }),
)
