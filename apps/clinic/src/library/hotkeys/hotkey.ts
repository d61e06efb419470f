import type { Keyboard, KeyPress } from '#/device/keyboard';

export type Platform = Keyboard['platform'];
export type Modifier = 'Control' | 'Meta' | 'Alt' | 'Shift';
type Combination = { modifiers: ReadonlySet<Modifier>; key: string };

export const MODIFIERS: readonly Modifier[] = ['Control', 'Meta', 'Alt', 'Shift'];
export const isModifier = (key: string): key is Modifier => (MODIFIERS as readonly string[]).includes(key);

/** "Mod" is the key that a platform's own shortcuts use. */
const modifierOf = (name: string, platform: Platform): Modifier | undefined => {
  if (name === 'Mod') return platform === 'mac' ? 'Meta' : 'Control';
  if (name === 'Ctrl') return 'Control';
  return isModifier(name) ? name : undefined;
};

/** "Mod+Shift+K": modifiers first, then one key. */
export const parseHotkey = (hotkey: string, platform: Platform): Combination => {
  const key = hotkey.endsWith('+') ? '+' : hotkey.slice(hotkey.lastIndexOf('+') + 1);
  const names = hotkey.slice(0, -key.length).split('+').filter(Boolean);
  const modifiers = names.map((name) => {
    const modifier = modifierOf(name, platform);
    if (!modifier) throw new Error(`"${name}" of the hotkey "${hotkey}" is no modifier`);
    return modifier;
  });
  return { modifiers: new Set(modifiers), key };
};

export const modifiersOf = (press: KeyPress): Modifier[] =>
  MODIFIERS.filter(
    (name) => ({ Control: press.ctrlKey, Meta: press.metaKey, Alt: press.altKey, Shift: press.shiftKey })[name],
  );

/** The physical key (`code`), since an Arabic layout types something else with it. */
export const codeOf = (key: string) => {
  if (/^[a-z]$/i.test(key)) return `Key${key.toUpperCase()}`;
  if (/^\d$/.test(key)) return `Digit${key}`;
  return ({ '/': 'Slash', '.': 'Period', ',': 'Comma' } as Record<string, string>)[key];
};

export const isPressOf = (press: KeyPress, hotkey: string, platform: Platform) => {
  const { modifiers, key } = parseHotkey(hotkey, platform);
  const isSameKey = press.key.toLowerCase() === key.toLowerCase();
  const isSamePlace = press.code === codeOf(key);
  if (!isSameKey && !isSamePlace) return false;
  const held = modifiersOf(press);
  // Shift may be what it takes to type the key itself.
  const counted = isSameKey && key.length === 1 && !/[a-z]/i.test(key) ? held.filter((name) => name !== 'Shift') : held;
  return counted.length === modifiers.size && counted.every((name) => modifiers.has(name));
};

/** Keys that fields use with Control or Command themselves: to select, copy, paste, undo, and move in the text. */
const EDITING_KEYS = /^(Key[ACVXYZ]|Arrow.+|Home|End|Backspace|Delete|Enter)$/;

/** Whether a press writes or edits a text, and so belongs to whoever is typing. */
export const isWriting = ({ code, ctrlKey, metaKey, altKey }: KeyPress, platform: Platform) => {
  // Control with Alt types the third sign of a key, and so does Alt alone on a Mac, whose Control moves in the text.
  const isCommand = platform === 'mac' ? metaKey : ctrlKey !== altKey;
  return !isCommand || EDITING_KEYS.test(code);
};
