/*
 * Pins single shades of one colour in both themes, and the null that both functions return for
 * anything but six hexadecimal digits.
 */
import { expect, it } from 'vitest';
import { derivePrimaryHex, derivePrimaryPaletteVars } from './primaryPalette';

it('gives the clinic’s colour the same contrasts in both themes', () => {
  // Both spellings are valid: with "#" and small letters, or without it and in capitals.
  const light = derivePrimaryPaletteVars('#0d9488', 'light');
  const dark = derivePrimaryPaletteVars('0D9488', 'dark');
  expect(Object.keys(light ?? {})).toHaveLength(12);
  expect([light?.['--color-primary-500'], light?.['--color-primary-950']]).toEqual(['12 132 121', '3 40 36']);
  expect([dark?.['--color-primary-0'], dark?.['--color-primary-950']]).toEqual(['3 37 34', '175 248 242']);
  expect(derivePrimaryHex('#0d9488', 'light', '800')).toBe('#064842');
  // The same shade in channels would be "5 58 53".
  expect(derivePrimaryHex('#0d9488', 'dark', '100')).toBe('#053a35');
});

it.each([undefined, null, '', '#abc', '#0d9488ff', 'teal'])('has no palette for %j', (colour) => {
  expect([derivePrimaryPaletteVars(colour, 'light'), derivePrimaryHex(colour, 'dark', '500')]).toEqual([null, null]);
});
