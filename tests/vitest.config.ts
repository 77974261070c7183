/*
 * Runs the journey tests in up to four workers, after one global setup.
 */
import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['tests/**/*.journey.ts'],
    globalSetup: ['tests/chromium.ts'],
    testTimeout: 60_000, hookTimeout: 60_000,
    maxWorkers: 4,
  },
})
