import { it } from 'vitest';

/** A test of what Playwright can't do in Firefox: fingers that move, cameras and passkeys that aren't there. */
export const onlyInChromium = it.skipIf(process.env.FIREFOX);
