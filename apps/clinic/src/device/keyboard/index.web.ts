import type { Keyboard, KeyPress } from './Keyboard';

export type { Keyboard, KeyPress };

const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';
const LAYERS = '[role="dialog"][data-state="open"], [role="menu"][data-state="open"]';

const platform = (): Keyboard['platform'] => {
  const agent = globalThis.navigator?.userAgent ?? '';
  if (/Mac|iPhone|iPad/.test(agent)) return 'mac';
  return agent.includes('Windows') ? 'windows' : 'linux';
};

type LayoutNavigator = { keyboard?: { getLayoutMap?: () => Promise<ReadonlyMap<string, string>> } };

export const keyboard: Keyboard = {
  listen: ({ onDown, onUp, onLeave }) => {
    window.addEventListener('keydown', onDown);
    window.addEventListener('keyup', onUp);
    // A key that is let go in another window is never reported.
    window.addEventListener('blur', onLeave);
    return () => {
      window.removeEventListener('keydown', onDown);
      window.removeEventListener('keyup', onUp);
      window.removeEventListener('blur', onLeave);
    };
  },
  platform: platform(),
  isTyping: () => Boolean(document.activeElement?.matches(EDITABLE)),
  isLayerOpen: () => document.querySelector(LAYERS) !== null,
  readLayout: async () => (await (navigator as LayoutNavigator).keyboard?.getLayoutMap?.()) ?? null,
};
