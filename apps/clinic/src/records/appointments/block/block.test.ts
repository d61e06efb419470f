import { expect, it } from 'vitest';
import { type BlockDensity, blockDensity, showsCornerDecorations } from './blockDensity';
import { calendarItemKey } from './calendarItem';
import { BLACK, mixRgb, WHITE } from './mixRgb';

it.each<[boolean | undefined, number | null, number | null, BlockDensity]>([
  [undefined, null, null, 'full'],
  [undefined, 59, null, 'line'],
  [undefined, 60, null, 'full'],
  [undefined, 30, 17.9, 'tiny'],
  [undefined, 60, 7.9, 'bar'],
  [undefined, 60, 8, 'tiny'],
  [undefined, 60, 18, 'line'],
  [undefined, 60, 39.9, 'line'],
  [undefined, 60, 40, 'full'],
  [undefined, 90, 20, 'line'],
  [undefined, 30, 100, 'line'],
  [undefined, 120, 6, 'bar'],
  [true, 120, 100, 'line'],
  [false, 10, 6, 'full'],
])('with compact %s, %s minutes and %s points a block is "%s"', (compact, minutes, drawnHeight, density) => {
  expect(blockDensity({ compact, minutes, drawnHeight })).toBe(density);
});

it.each<[BlockDensity, number | null, boolean]>([
  ['full', 0, true],
  ['line', 27, false],
  ['line', 28, true],
  ['line', null, true],
  ['tiny', 100, false],
  ['bar', null, false],
])('a block that is "%s" and %s high has a decorated corner: %s', (density, height, isDecorated) => {
  expect(showsCornerDecorations(density, height)).toBe(isDecorated);
});

it('mixes colours as the accessible ones are written, half a step rounded up', () => {
  expect(mixRgb('rgb(100, 100,100)', WHITE, 0.5)).toBe('rgb(178, 178, 178)');
  expect(mixRgb('rgb(200, 100, 0)', BLACK, 0.1)).toBe('rgb(180, 90, 0)');
  expect(mixRgb('#2f7680', BLACK, 0.5)).toBe('#2f7680');
});

it('knows an appointment by its id', () => {
  expect([null, {}, { id: 'visit' }].map(calendarItemKey)).toEqual([null, null, 'visit']);
});
