import type { Environment } from 'vitest/runtime';

/** Sources are prepared as for a browser; `openWindow` opens one for each file of tests. */
export default {
  name: 'no-window',
  viteEnvironment: 'client',
  setup: () => ({ teardown() {} }),
} satisfies Environment;
