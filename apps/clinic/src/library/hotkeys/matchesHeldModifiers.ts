import { keyboard } from '#/device/keyboard';
import { isModifier, type Platform, parseHotkey } from './hotkey';

export type HeldModifiersOptions = { platform?: Platform };

/** Whether exactly a hotkey's modifiers are held, as when its hint is to be shown. */
export const matchesHeldModifiers = (
  hotkey: string,
  heldKeys: readonly string[],
  { platform = keyboard.platform }: HeldModifiersOptions = {},
) => {
  const { modifiers } = parseHotkey(hotkey, platform);
  const held = heldKeys.filter(isModifier);
  return modifiers.size > 0 && held.length === modifiers.size && held.every((key) => modifiers.has(key));
};
