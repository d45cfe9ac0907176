import {fileURLToPath} from 'node:url'
import {defineConfig} from 'vitest/config'

process.loadEnvFile(fileURLToPath(new URL('.env', import.meta.url)))
// On a busy machine a result can take long. Tests that pass don't wait for the timeout.
const expect = {poll: {timeout: 10_000}}
const journeys = {environment: 'node', expect, testTimeout: 120_000, hookTimeout: 60_000, maxWorkers: 4} as const
const src = fileURLToPath(new URL('src/', import.meta.url))

export default defineConfig({
  test: {
    silent: 'passed-only', // a failed test shows what the app has logged
    reporters: ['default', './tools/closingLine.mts'],
    projects: [
      {
        resolve: {
          extensions: ['.web.ts', '.web.tsx', '.ts', '.tsx', '.mjs', '.js', '.json'],
          alias: [
            {find: /^#\//, replacement: src},
            {find: /^react-native$/, replacement: 'react-native-web'},
          ],
        },
        define: {__DEV__: 'false'},
        test: {
          name: 'unit',
          include: ['src/**/*.test.ts', 'backend/**/*.test.ts', 'tools/**/*.test.ts'],
          environment: 'node',
          expect,
          testTimeout: 30_000,
          sequence: {groupOrder: 0},
          server: {deps: {inline: [/react-native/, /react-navigation/, /expo/]}},
        },
      },
      {
        test: {
          ...journeys,
          name: 'journeys',
          globalSetup: './e2e/support/freshPages.ts',
          include: ['e2e/*.test.ts', 'e2e/everywhere/*.test.ts'],
          sequence: {groupOrder: 1},
        },
      },
      {
        test: {
          ...journeys,
          name: 'phones',
          env: {HANDS: 'phones'},
          globalSetup: './e2e/support/freshPhones.ts',
          include: ['e2e/phones/*.test.ts', 'e2e/everywhere/*.test.ts'],
          sequence: {groupOrder: 2},
        },
      },
    ],
  },
})
