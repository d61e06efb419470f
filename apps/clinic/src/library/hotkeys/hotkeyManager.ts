import { ObservableHint, observable } from '@legendapp/state';
import { type KeyPress, keyboard } from '#/device/keyboard';
import { isPressOf, isWriting } from './hotkey';

export type HotkeyOptions = {
  enabled?: boolean;
  /** Works only while this is the latest scope that was entered; without one, only while there is none. */
  scope?: string;
};
export type HotkeyDefinition = {
  /** "Mod+K", or the name of one of the application's hotkeys. */
  hotkey: string;
  /** Calls `preventDefault` where the browser's own action must not run. */
  callback: (press: KeyPress) => void;
  options?: HotkeyOptions;
};
export type PreparedHotkey = HotkeyDefinition & {
  /** The keys that `hotkey` stands for; null where somebody has taken them from it. */
  combination: string | null;
};
type Registrations = ReadonlyMap<object, readonly PreparedHotkey[]>;

/** What every component has bound, the latest last. It is opaque, or the callbacks were taken for computed values. */
const registrations$ = observable(ObservableHint.opaque<Registrations>(new Map()));
const getHotkeys = () => [...registrations$.get().values()].flat();
const scopes$ = observable<readonly string[]>([]);
/** The keys that are held down: what each types (`key`) by its place on the keyboard (`code`). */
const heldKeys$ = observable<Record<string, string>>({});

export const isActive = <Hotkey extends PreparedHotkey>(hotkey: Hotkey): hotkey is Hotkey & { combination: string } =>
  hotkey.combination !== null && hotkey.options?.enabled !== false && hotkey.options?.scope === scopes$.get().at(-1);
const withoutScope = (scope: string) => scopes$.peek().filter((entered) => entered !== scope);

const manager = {
  getHotkeys,
  /** The scopes that were entered, the latest last. */
  scopes$,
  enterScope: (scope: string) => scopes$.set([...withoutScope(scope), scope]),
  leaveScope: (scope: string) => scopes$.set(withoutScope(scope)),
  hasActiveRegistration: (hotkey: string) => getHotkeys().some((bound) => bound.hotkey === hotkey && isActive(bound)),
};
export const getHotkeyManager = () => manager;

const tracker = { heldKeys$, isKeyHeld: (key: string) => Object.values(heldKeys$.get()).includes(key) };
export const getKeyStateTracker = () => tracker;

const run = (press: KeyPress) => {
  if (press.defaultPrevented) return;
  // A focused field gets what is typed, and an open layer gets every key.
  if ((keyboard.isTyping() && isWriting(press, keyboard.platform)) || keyboard.isLayerOpen()) return;
  const match = getHotkeys().findLast(
    (hotkey) => isActive(hotkey) && isPressOf(press, hotkey.combination, keyboard.platform),
  );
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

/** The hotkeys of one component: each `update` replaces them. */
export const createHotkeyBindings = () => {
  const owner = {};
  const change = (edit: (registrations: Map<object, readonly PreparedHotkey[]>) => void) => {
    const registrations = new Map(registrations$.peek());
    edit(registrations);
    registrations$.set(ObservableHint.opaque<Registrations>(registrations));
  };
  return {
    update: (prepared: readonly PreparedHotkey[]) => change((registrations) => registrations.set(owner, prepared)),
    destroy: () => change((registrations) => registrations.delete(owner)),
  };
};
