import { defineConfig } from '@playwright/test'
import { findChromium, PHONE } from './tools/browser'

// The stand-in runs in the tests' own process, and must work in another zone than the browser's.
process.env.TZ = 'UTC'

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: true,
  timeout: 90_000,
  expect: { timeout: 10_000 },
  reporter: 'list',
  use: {
    ...PHONE,
    actionTimeout: 15_000,
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: findChromium() },
    screenshot: 'only-on-failure',
  },
})
