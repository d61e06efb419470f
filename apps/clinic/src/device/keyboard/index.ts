/*
 * Tells callers that no keys can be heard, so they must check `listen` first.
 */
import type { Keyboard, KeyPress } from './Keyboard';

export type { Keyboard, KeyPress };

export const keyboard: Keyboard = {
  listen: undefined,
  platform: 'phone',
  isTyping: () => false,
  isLayerOpen: () => false,
  readLayout: async () => null,
};
