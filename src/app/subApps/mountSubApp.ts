import {
  type Component,
  createApp,
  defineComponent,
  h,
  provide,
  shallowReactive,
  Teleport,
  watch,
} from 'vue'
import { reportFailure } from '@/foundation/platform'
import type { PageContext } from '@/foundation/platform/subApps/bridge'
import { paramsKey, visitKey, visits } from '@/foundation/platform/visits'
import type { RouterParamsEntry } from '../shell/routes'
import type { ShellEnvironment } from '../shell/shell'

interface SubApp {
  name: PageContext['app']
  pages: Record<string, () => Promise<{ default: Component }> | undefined>
  /** What its pages find as the parameters of their screen. */
  paramsOf(entry: RouterParamsEntry): object
}

interface OpenPage {
  context: PageContext
  component: Component
  params: object
}

/** Drawn inside its layout screen, a page is covered, locked and left as that screen is. */
const PageFrame = defineComponent(
  ({ page: { context, component, params } }: { page: OpenPage }) => {
    provide(visitKey, context.visit)
    provide(paramsKey, params)
    return () => context.place.value && h(Teleport, { to: context.place.value }, [h(component)])
  },
  { props: { page: { type: Object, required: true } } },
)

/** An app that shows a page for each layout screen that names it, and none for an address alone. */
export const subAppOf =
  ({ name, pages, paramsOf }: SubApp) =>
  async (host: Element, { microAppGlobalData: shared, onGlobalData }: ShellEnvironment) => {
    const open = shallowReactive(new Set<OpenPage>())

    async function show(context?: PageContext) {
      const entry = context?.app === name && shared.globalRouterParams.get(context.pageName)
      const loaded = entry && (await pages[entry.name]?.())
      if (!context || !loaded || !visits.includes(context.visit)) return
      open.add({ context, component: loaded.default, params: paramsOf(entry) })
    }

    watch(
      () => [...open].filter(({ context }) => !visits.includes(context.visit)),
      (left) => left.forEach((page) => open.delete(page)),
      { flush: 'sync' },
    )

    const app = createApp(() =>
      [...open].map((page) => h(PageFrame, { key: page.context.visit.id, page })),
    )
    app.config.errorHandler = (error) => reportFailure(error)
    app.mount(host)

    const follow = () => show(shared.pageContext).catch(reportFailure)
    onGlobalData(follow)
    await follow()
  }
