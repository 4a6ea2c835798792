import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    include: ['tests/**/*.test.ts'],
    globalSetup: 'tests/startSite.ts',
    testTimeout: 60_000,
    hookTimeout: 60_000,
    maxWorkers: 4, // each draws 3D in software
  },
});
