import { observable } from '@legendapp/state';
import { type KeyPress, keyboard } from '#/device/keyboard';
import { isPressOf, isWriting } from './hotkey';

export type HotkeyOptions = { enabled?: boolean };
export type HotkeyDefinition = {
  hotkey: string;
  /** Calls `preventDefault` where the browser's own action must not run. */
  callback: (press: KeyPress) => void;
  options?: HotkeyOptions;
};

/** The keys that are held down: what each types (`key`) by its place on the keyboard (`code`). */
export const heldKeys$ = observable<Record<string, string>>({});
/** The definitions of every component that binds hotkeys, the latest last. */
const bindings = new Map<symbol, readonly HotkeyDefinition[]>();
// Counts the changes of `bindings`, which can't be an observable: it would take the callbacks for computed values.
const changes$ = observable(0);
/** While a new hotkey is being recorded, a press must not run an old one. */
export const isRecordingHotkey$ = observable(false);

const isActive = ({ options }: HotkeyDefinition) => options?.enabled !== false;

export const hasActiveRegistration = (hotkey: string) => {
  changes$.get();
  return [...bindings.values()].flat().some((definition) => definition.hotkey === hotkey && isActive(definition));
};

const run = (press: KeyPress) => {
  if (press.defaultPrevented || isRecordingHotkey$.peek()) return;
  // A focused field gets what is typed, and an open layer gets every key.
  if ((keyboard.isTyping() && isWriting(press, keyboard.platform)) || keyboard.isLayerOpen()) return;
  const match = [...bindings.values()]
    .flat()
    .findLast((definition) => isActive(definition) && isPressOf(press, definition.hotkey, keyboard.platform));
  match?.callback(press);
};

/** Follows the keyboard. Called once, at start. */
export const startHotkeys = () =>
  keyboard.listen?.({
    onDown: (press) => {
      heldKeys$[press.code]?.set(press.key);
      run(press);
    },
    onUp: ({ code, key }) => {
      // macOS reports no key-up for keys that were held together with Command.
      if (key === 'Meta') heldKeys$.set({});
      else heldKeys$[code]?.delete();
    },
    onLeave: () => heldKeys$.set({}),
  });

export const bindHotkeys = (owner: symbol, definitions: readonly HotkeyDefinition[]) => {
  bindings.set(owner, definitions);
  changes$.set((count) => count + 1);
};

export const unbindHotkeys = (owner: symbol) => {
  bindings.delete(owner);
  changes$.set((count) => count + 1);
};
