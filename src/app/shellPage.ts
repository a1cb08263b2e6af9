import { openPage } from './shell/page'
import { startShell } from './shell/shell'

void openPage((root) =>
  startShell(root, {
    mainApp: { baseroute: '', load: async () => (await import('./mainApp')).mountMainApp },
  }),
)
