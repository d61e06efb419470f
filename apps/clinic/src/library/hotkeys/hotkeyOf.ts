import type { KeyPress } from '#/device/keyboard';
import { isModifier, modifiersOf, type Platform } from './hotkey';

/** The hotkey that a press means; nothing while only modifiers are held. */
export const hotkeyOf = (press: KeyPress, platform: Platform) => {
  if (isModifier(press.key)) return undefined;
  const main = platform === 'mac' ? 'Meta' : 'Control';
  const letter = /^Key([A-Z])$/.exec(press.code)?.[1];
  const isSign = !letter && press.key.length === 1;
  const names = modifiersOf(press).flatMap((name) =>
    // Shift is part of what it takes to type a sign.
    isSign && name === 'Shift' ? [] : name === main ? 'Mod' : name,
  );
  return [...names, letter ?? press.key].join('+');
};
