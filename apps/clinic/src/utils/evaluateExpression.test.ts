/*
 * Covers precedence, brackets, Arabic and Persian digits, invisible direction marks, and texts
 * that must give no result.
 */
import { expect, it } from 'vitest';
import { evaluateExpression, readAmount } from './evaluateExpression';

it.each([
  ['1500+250*2', 2000],
  ['(100-25)/3', 25],
  ['١٬٥٠٠٫٥', 1500.5],
  ['۱۲ × ۳', 36],
  ['\u061c-٥٠0', -500],
  ['\u200f١٬٢٥٠٫٥\u200f', 1250.5],
  ['-(2+3)', -5],
  ['0.1+0.2', 0.1 + 0.2],
  ['5+', undefined],
  ['7/0', undefined],
  ['(1', undefined],
  ['1 2', undefined],
  ['', undefined],
  ['PI', undefined],
  ['random()', undefined],
  ['1e3', undefined],
  ['constructor', undefined],
])('makes %s into %s', (text, result) => {
  // `toBe` demands the exact number, so 0.1+0.2 must come out unrounded.
  expect(evaluateExpression(text)).toBe(result);
});

it('reads an amount as whole cents, or as none', () => {
  // Zero stays an amount; empty, unfinished and NaN become null.
  expect(['10*3', 0, 100 / 3, '', '10*', Number.NaN].map(readAmount)).toEqual([30, 0, 33.33, null, null, null]);
});
