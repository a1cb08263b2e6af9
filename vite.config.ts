import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

export default defineConfig({
  // A phone opens the files from its own package, under a path that we do not know.
  base: './',
  cacheDir: '.cache/vite',
  plugins: [vue({ features: { optionsAPI: false } })],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: { target: ['chrome66', 'ios12'], reportCompressedSize: false },
})
