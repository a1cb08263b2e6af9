import '@/widgets/tryOut/main'
import { browserEnvPlugins } from '@/browserPlugins'
import { registerScreens } from '@/platform/screens'
import { installPlugins } from '@/plugins'

installPlugins(browserEnvPlugins)
registerScreens({
  tryDevices: { load: () => import('@/commonModule/tryOut/TryDevices.vue'), isOpen: true },
})
