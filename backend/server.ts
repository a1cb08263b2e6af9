import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { getRequestListener } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import type { MiddlewareHandler } from 'hono'
import { createStandIn } from './app'
import type { Shops } from './frame/area'

interface ServerOptions {
  shops: Shops
  /** A free one unless given. */
  port?: number
  /** Serves the app from its sources with live reload, not from the build. */
  live?: boolean
  /** Is told of each request once it is answered. */
  onAnswer?: (request: Request, reply: Response) => void
}

/** The name of a built file changes with its content, so a browser need never ask for it twice. */
const keepAssetsInBrowser: MiddlewareHandler = async (context, next) => {
  await next()
  const isAsset = context.res.ok && context.req.path.includes('/assets/')
  context.header('Cache-Control', isAsset ? 'max-age=31536000, immutable' : 'no-cache')
}

/** Serves the app and its stand-in back end on one port, to this machine only. */
export async function startServer({ shops, port = 0, live, onAnswer }: ServerOptions) {
  const standIn = createStandIn(shops)
  if (!live) standIn.use(keepAssetsInBrowser, serveStatic({ root: 'dist' }))
  let unanswered = 0
  let lastAnswer = 0
  async function serve(request: Request): Promise<Response> {
    unanswered++
    try {
      const reply = await standIn.fetch(request)
      onAnswer?.(request, reply)
      return reply
    } finally {
      unanswered--
      lastAnswer = Date.now()
    }
  }
  const answer = getRequestListener(serve, { overrideGlobalObjects: false })

  const server = createServer()
  if (live) {
    const vite = await import('vite')
    const sources = await vite.createServer({
      appType: 'mpa',
      server: { middlewareMode: true, hmr: { server } },
      plugins: [
        {
          name: 'stand-in',
          configureServer:
            ({ middlewares }) =>
            () => {
              middlewares.use((request, response, next) =>
                isAppPage(request.url) ? next() : answer(request, response),
              )
            },
        },
      ],
    })
    server.on('request', sources.middlewares)
  } else {
    server.on('request', answer)
  }

  await once(server.listen(port, '127.0.0.1'), 'listening')
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    /** Nothing has been asked or answered for so long. */
    isQuietFor: (ms: number) => unanswered === 0 && Date.now() - lastAnswer > ms,
    async close() {
      server.close().closeAllConnections()
      await once(server, 'close')
    },
  }
}

const isAppPage = (url = '') => /^\/\w+\.html($|\?)/.test(url)

export type Server = Awaited<ReturnType<typeof startServer>>
