import { openPage } from '@/startup/shell/page'
import { startShell } from '@/startup/shell/shell'

void openPage((root) =>
  startShell(root, {
    mainApp: { baseroute: '', load: async () => (await import('./mainApp')).mountMainApp },
  }),
)
