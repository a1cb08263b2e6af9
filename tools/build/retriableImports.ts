import path from 'node:path'
import type { Plugin } from 'vite'

const FETCH_THEN_IMPORT = path.resolve('src/foundation/platform/fetchThenImport.ts')

/** Puts `fetchThenImport` in the place of Vite's own helper for what is loaded on demand. */
export const retriableImports = (): Plugin => ({
  name: 'retriable-imports',
  apply: 'build',
  enforce: 'pre',
  config: () => ({
    build: {
      modulePreload: {
        polyfill: false,
        // Vite names no file for a module that needs no other.
        resolveDependencies: (file, needed, { hostType }) =>
          hostType === 'js' ? [...new Set([file, ...needed])] : needed,
      },
    },
  }),
  load: {
    filter: { id: /^\0vite\/preload-helper\.js$/ },
    handler: () =>
      `export { fetchThenImport as __vitePreload } from ${JSON.stringify(FETCH_THEN_IMPORT)}`,
  },
})
