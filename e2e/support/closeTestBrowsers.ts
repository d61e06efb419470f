import { afterEach, beforeEach } from 'vitest';
import { testBrowsers } from './testBrowsers.ts';

// What is opened before the first test serves them all.
beforeEach(() => testBrowsers.clear());

// Left open, they would go on downloading and drawing, and slow the next tests down.
afterEach(async () => {
  await Promise.all([...testBrowsers].map((browser) => browser.close()));
});
