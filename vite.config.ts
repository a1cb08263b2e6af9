import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'
import { appPages, withoutOutsideFonts } from './tools/build/appPages.ts'
import { retriableImports } from './tools/build/retriableImports.ts'
import { pageDrawerWithoutEndlessWaits } from './tools/build/pageDrawer.ts'
import { pdfWriterWithoutBigInt } from './tools/build/pdfWriter.ts'
import { scriptGroups } from './tools/build/scriptGroups.ts'
import { usedVantStyles } from './tools/build/vantStyles.ts'

export default defineConfig({
  // A phone opens the files from its own package, under a path that we do not know.
  base: './',
  cacheDir: '.cache/vite',
  plugins: [
    vue({ features: { optionsAPI: false } }),
    withoutOutsideFonts(),
    usedVantStyles(),
    retriableImports(),
    pdfWriterWithoutBigInt(),
    pageDrawerWithoutEndlessWaits(),
    appPages('app/mainApp.ts'),
    scriptGroups({
      page: ['shell/page.ts', 'platform/fetchThenImport.ts'],
      mainApp: ['app/mainApp.ts'],
      home: ['home/main/laterParts.ts'],
      afterStart: [
        '/SignIn.vue',
        '/GestureLockScreen.vue',
        'printing/settings/afterLogin.ts',
        'app/stayInTouch.ts',
        'launch/afterSignIn.ts',
        'assistant/profile/agentProfile.ts',
      ],
    }),
  ],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    // The oldest web views that load modules on demand. `index.html` turns older ones away.
    target: ['chrome64', 'ios11.3'],
    reportCompressedSize: false,
    // The PDF writer is that large, and is loaded only when a PDF is made.
    chunkSizeWarningLimit: 900,
    rolldownOptions: {
      // A screen loads the widgets that it names, not all that their index lists.
      treeshake: {
        moduleSideEffects: [{ test: /foundation[\\/]widgets[\\/]index\.ts$/, sideEffects: false }],
      },
      input: [
        'index.html',
        'main.html',
        'app_index.html',
        'app_polyfill_index.html',
        'order_picture.html',
      ],
    },
  },
})
