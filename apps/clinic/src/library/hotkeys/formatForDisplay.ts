import { keyboard } from '#/device/keyboard';
import { codeOf, MODIFIERS, type Modifier, type Platform, parseHotkey } from './hotkey';
import { getKeyboardLayoutStore } from './keyboardLayout';

const MAC_SIGNS: Record<Modifier, string> = { Control: '⌃', Meta: '⌘', Alt: '⌥', Shift: '⇧' };
const NAMES: Record<Modifier, string> = { Control: 'Ctrl', Meta: 'Win', Alt: 'Alt', Shift: 'Shift' };

/** What can't be read from the key itself: a space is invisible, and arrows are known by their signs. */
const KEY_NAMES: Readonly<Record<string, string>> = {
  ' ': 'Space',
  ArrowUp: '↑',
  ArrowDown: '↓',
  ArrowLeft: '←',
  ArrowRight: '→',
};

/** "⌘K" on a Mac, "Ctrl+K" elsewhere; a key is named as it is printed on this keyboard, where that is known. */
export const createFormatForDisplay =
  (getPlatform: () => Platform, getLayout: () => ReadonlyMap<string, string> | null) => (hotkey: string) => {
    const platform = getPlatform();
    const { modifiers, key } = parseHotkey(hotkey, platform);
    const printed = getLayout()?.get(codeOf(key) ?? '');
    const isLatin = printed !== undefined && /^[\x21-\x7e]$/.test(printed);
    const sign = isLatin ? printed : key;
    const name = KEY_NAMES[sign] ?? (sign.length === 1 ? sign.toUpperCase() : sign);
    const held = MODIFIERS.filter((modifier) => modifiers.has(modifier));
    return platform === 'mac'
      ? [...held.map((modifier) => MAC_SIGNS[modifier]), name].join('')
      : [...held.map((modifier) => NAMES[modifier]), name].join('+');
  };

/** For texts outside components; those inside follow the keyboard with `useFormatForDisplay`. */
export const formatForDisplay = createFormatForDisplay(
  () => keyboard.platform,
  () => getKeyboardLayoutStore().peek(),
);
