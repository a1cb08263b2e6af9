import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

/** Rules need no page, and keep nothing that the next file could stumble over. */
const PURE = [
  'src/**/rules/*.test.ts',
  'src/foundation/core/{numbers,time,text,collections,codes}/*.test.ts',
]

/**
 * Most tests of the app run in quick pages (`vmForks`), into which databases and the bytes of files do
 * not pass. What needs those is called `….whole.test.ts`, and runs in a slower page of its own.
 */
const WHOLE = '{src,backend}/**/*.whole.test.ts'

/** Without it, a newer Node.js has a `localStorage` of its own, which would take the place of the page's. */
const NO_OWN_STORAGE = '--no-experimental-webstorage'

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      env: { TZ: 'Asia/Shanghai' },
      restoreMocks: true,
      unstubGlobals: true,
      testTimeout: 30_000,
      hookTimeout: 30_000,
      globalSetup: 'tools/runFolder.ts',
      projects: [
        {
          extends: true,
          test: {
            name: 'node',
            include: [...PURE, '{backend,tools}/**/*.test.ts'],
            exclude: [WHOLE],
            isolate: false,
          },
        },
        {
          extends: true,
          test: {
            name: 'page',
            include: ['src/**/*.test.ts'],
            exclude: [...PURE, WHOLE],
            environment: 'happy-dom',
            pool: 'vmForks',
          },
        },
        {
          extends: true,
          test: {
            name: 'whole',
            include: [WHOLE],
            environment: 'happy-dom',
            execArgv: [NO_OWN_STORAGE].filter((flag) =>
              process.allowedNodeEnvironmentFlags.has(flag),
            ),
          },
        },
      ],
    },
  }),
)
