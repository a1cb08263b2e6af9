import { readFileSync } from 'node:fs'
import type { HtmlTagDescriptor, Plugin, Rolldown } from 'vite'

const meta = (attrs: Record<string, string>): HtmlTagDescriptor => ({ tag: 'meta', attrs })

/** Scripts, styles and fonts come with the app. Data and pictures come from any of its servers. */
const contentPolicy = (scriptHosts = '') =>
  [
    'default-src * data: blob: gap:',
    `script-src 'self' 'unsafe-inline' 'unsafe-eval' ${scriptHosts}`.trim(),
    // The spreadsheet writer packs a large file in a worker that it makes itself.
    "worker-src 'self' blob:",
    "style-src 'self' 'unsafe-inline'",
    "font-src 'self' data:",
  ].join('; ')

const documentSettings = (scriptHosts?: string): HtmlTagDescriptor[] => [
  meta({
    name: 'viewport',
    content: 'width=device-width, initial-scale=1, user-scalable=no, viewport-fit=cover',
  }),
  meta({ name: 'format-detection', content: 'telephone=no, email=no' }),
  meta({ 'http-equiv': 'Content-Security-Policy', content: contentPolicy(scriptHosts) }),
  { tag: 'link', attrs: { rel: 'icon', href: 'data:,' } },
]

/** Fetches the app along with the page. It runs only once the page's own script asks for it. */
function earlyLinks(bundle: Rolldown.OutputBundle, appModule: string): HtmlTagDescriptor[] {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const needed = new Set(
    chunks.filter(({ moduleIds }) => moduleIds.some((id) => id.endsWith(appModule))),
  )
  for (const { imports } of needed) {
    for (const chunk of chunks) if (imports.includes(chunk.fileName)) needed.add(chunk)
  }
  const link = (file: string, attrs: object) => ({
    tag: 'link',
    attrs: { ...attrs, crossorigin: true, href: `./${file}` },
  })
  return [...needed].flatMap(({ fileName, viteMetadata }) => [
    link(fileName, { rel: 'modulepreload' }),
    ...[...(viteMetadata?.importedCss ?? [])].map((file) => link(file, { rel: 'stylesheet' })),
  ])
}

/** Part of the page, so that it is seen before any script has run. */
const startScreen = () => `
  <div class="screen-stack start" role="status" aria-label="正在启动">
    ${readFileSync('src/foundation/services/pictures/logo.svg', 'utf8')}
    <strong>Corvio</strong>
  </div>`

/** Gives the app's pages their common head, and what they show until the app is there. */
export function appPages(appModule: string): Plugin {
  let scriptHosts: string | undefined
  return {
    name: 'app-pages',
    configResolved({ env }) {
      scriptHosts = env.VITE_SCRIPT_HOSTS
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const tags = [...documentSettings(scriptHosts), ...earlyLinks(bundle, appModule)]
        return {
          html: html.replace('<!-- start screen -->', startScreen),
          tags: tags.map((tag) => ({ ...tag, injectTo: 'head' })),
        }
      },
    },
  }
}

/** Vant names an outside address as the fallback of the icon font that it embeds. */
export const withoutOutsideFonts = (): Plugin => ({
  name: 'without-outside-fonts',
  enforce: 'pre',
  transform: {
    filter: { id: /vant\/.*\.css$/ },
    handler: (css) => css.replace(/,\s*url\((https?:)?\/\/[^)]*\)\s*format\([^)]*\)/g, ''),
  },
})
