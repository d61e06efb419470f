/*
 * Passes the key events of the window to listeners, and answers questions about focus, layers and
 * layout from the page as it is when asked. The platform alone is found once, on loading.
 */
import type { Keyboard, KeyPress } from './Keyboard';

export type { Keyboard, KeyPress };

const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';
const LAYERS = '[role="dialog"][data-state="open"], [role="menu"][data-state="open"]';

const detectPlatform = (): Keyboard['platform'] => {
  const agent = globalThis.navigator?.userAgent ?? '';
  // An unknown or missing agent ends up as "linux", and so does Android.
  if (/Mac|iPhone|iPad/.test(agent)) return 'mac';
  return agent.includes('Windows') ? 'windows' : 'linux';
};

/**
 * The target of an event can also be the window or the document, which have no `matches`.
 */
const isEditable = (target: EventTarget | Element | null) => target instanceof Element && target.matches(EDITABLE);

type LayoutNavigator = { keyboard?: { getLayoutMap?: () => Promise<ReadonlyMap<string, string>> } };

export const keyboard: Keyboard = {
  listen: ({ onDown, onUp, onLeave, isFirst = false }) => {
    // Text fields stop the events of their keys from bubbling: those are heard in the capture phase.
    const isCaptured = ({ target }: KeyboardEvent) => isFirst || isEditable(target);
    // The two handlers ask the same question and act on opposite answers, so one press never
    // reaches `onDown` twice. A key typed in an input is reported here and skipped by `onBubble`.
    const onCapture = (event: KeyboardEvent) => isCaptured(event) && onDown(event);
    const onBubble = (event: KeyboardEvent) => isCaptured(event) || onDown(event);
    window.addEventListener('keydown', onCapture, { capture: true });
    window.addEventListener('keydown', onBubble);
    window.addEventListener('keyup', onUp);
    // A key that is let go in another window is never reported.
    window.addEventListener('blur', onLeave);
    return () => {
      // Without the same capture flag the browser would not find this listener, and it would go on
      // hearing keys.
      window.removeEventListener('keydown', onCapture, { capture: true });
      window.removeEventListener('keydown', onBubble);
      window.removeEventListener('keyup', onUp);
      window.removeEventListener('blur', onLeave);
    };
  },
  platform: detectPlatform(),
  isTyping: () => isEditable(document.activeElement),
  isLayerOpen: () => document.querySelector(LAYERS) !== null,
  readLayout: async () => (await (navigator as LayoutNavigator).keyboard?.getLayoutMap?.()) ?? null,
};
