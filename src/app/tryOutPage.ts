/*
 * Installs the browser plugin set, then registers two device and PDF try-out screens as open ones,
 * each loaded on demand.
 */
import '@/foundation/widgets/tryOut/main'
import { browserEnvPlugins } from '@/foundation/browserPlugins'
import { registerScreens } from '@/foundation/platform/screens'
import { installPlugins } from '@/foundation/plugins'

installPlugins(browserEnvPlugins)
registerScreens({
  tryDevices: { load: () => import('@/foundation/services/tryOut/TryDevices.vue'), isOpen: true },
  tryPdf: { load: () => import('@/foundation/services/tryOut/TryPdf.vue'), isOpen: true },
})
