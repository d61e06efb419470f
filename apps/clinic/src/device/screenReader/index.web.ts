/*
 * Offers no subscription, so shared code must check for undefined before calling it.
 */
import type { ScreenReader } from './ScreenReader';

export const screenReader: ScreenReader = { subscribe: undefined };
