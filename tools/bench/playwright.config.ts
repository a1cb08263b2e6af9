/*
 * Takes over the settings of the journeys and replaces those that decide which tests run, how long
 * they may take and what gets printed.
 */
import { defineConfig } from '@playwright/test'
import journeys from '../../playwright.config'

export default defineConfig({
  ...journeys,
  testDir: '.',
  testMatch: '*.bench.ts',
  outputDir: '../../test-results/bench',
  // A measure must have the machine to itself.
  workers: 1,
  timeout: 600_000,
  expect: { timeout: 60_000 },
  reporter: './support/reporter.ts',
  use: { ...journeys.use, actionTimeout: 60_000, contextOptions: {} },
})
