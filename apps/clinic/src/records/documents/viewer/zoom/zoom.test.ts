/*
 * Checks the pure geometry with plain numbers: how far a picture may move, which point stays fixed
 * while zooming, and where a drag turns the page.
 */
import { expect, it } from 'vitest';
import { FITTED, isPageDrag, maxTranslate, type Sizes, zoomAt, zoomByDoubleTap } from './zoom';

/** A panorama in the upright window of a phone: it is drawn 400 wide and 200 high. */
const panorama: Sizes = { w: 400, h: 800, natW: 3000, natH: 1500 };

it.each([
  ['fitted', 1, { maxX: 0, maxY: 0 }],
  ['wider, but still lower than its box', 2, { maxX: 200, maxY: 0 }],
  ['larger than its box both ways', 6, { maxX: 1000, maxY: 200 }],
])('moves a panorama that is %s only as far as it overflows', (_, scale, bounds) => {
  // Fitted, the picture is 400 by 200. At scale 6 it is 2400 by 1200, which leaves (2400 - 400) /
  // 2 = 1000 and (1200 - 800) / 2 = 200.
  expect(maxTranslate(400, 800, 3000, 1500, scale)).toEqual(bounds);
});

it('assumes that a picture of unknown size fills its box', () => {
  expect(maxTranslate(400, 800, 0, 0, 2)).toEqual({ maxX: 200, maxY: 400 });
});

it('keeps the same part of the picture under the fingers, also when they move', () => {
  const sizes: Sizes = { w: 400, h: 400, natW: 100, natH: 100 };
  const zoom = { s: 3, x: 50, y: -20 };
  const [from, to] = [
    { x: 40, y: 10 },
    { x: 60, y: 30 },
  ];
  // The scale grows by 1.5, so x becomes 60 - (40 - 50) * 1.5 = 75, far within the limit of 700;
  // clamping would move the part away from the fingers.
  const next = zoomAt(sizes, zoom, 4.5, from, to);
  const partAt = ({ s, x, y }: typeof zoom, at: typeof from) => [(at.x - x) / s, (at.y - y) / s];
  expect(partAt(next, to)).toEqual(partAt(zoom, from).map((part) => expect.closeTo(part, 8)));
});

it.each([
  [0.2, 1],
  [20, 8],
])('keeps the scale between 1 and 8: %s gives %s', (wanted, scale) => {
  expect(zoomAt(panorama, FITTED, wanted, { x: 0, y: 0 }).s).toBe(scale);
});

it('zooms to the tapped point by a double tap, and back by the next one', () => {
  const enlarged = zoomByDoubleTap(panorama, FITTED, { x: 100, y: 0 });
  // x is 100 - 100 * 2.5 = -150, within the limit of 300.
  expect(enlarged).toEqual({ s: 2.5, x: -150, y: 0 });
  expect(zoomByDoubleTap(panorama, enlarged, { x: 100, y: 0 })).toEqual(FITTED);
});

it.each([
  ['anywhere, on a whole picture', 1, 0, true],
  ['in the middle of a zoomed one', 2, 150, false],
  ['at the edge of a zoomed one', 2, -161, true],
])('tells whether a drag turns the page when it starts %s', (_, s, x, isPage) => {
  // The edge begins beyond 400 * 0.4 = 160 from the middle, hence 161.
  expect(isPageDrag(panorama, { ...FITTED, s }, x)).toBe(isPage);
});
