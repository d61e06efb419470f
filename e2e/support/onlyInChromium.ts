import { it } from 'vitest';

/**
 * A test of what only Chromium can, as reading the database during a write, or of what Playwright can't do in Firefox:
 * cameras and passkeys that aren't there.
 */
export const onlyInChromium = it.skipIf(process.env.FIREFOX);
