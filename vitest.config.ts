import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

/** Rules need no page, and keep nothing that the next file could stumble over. */
const PURE = [
  'src/**/rules/*.test.ts',
  'src/foundation/core/{numbers,time,text,collections,codes}/*.test.ts',
]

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
            name: 'app',
            include: ['src/**/*.test.ts', 'backend/**/*.app.test.ts'],
            exclude: PURE,
            environment: 'happy-dom',
          },
        },
        {
          extends: true,
          test: {
            name: 'node',
            include: [...PURE, '{backend,tools}/**/*.test.ts'],
            exclude: ['**/*.app.test.ts'],
            isolate: false,
          },
        },
      ],
    },
  }),
)
