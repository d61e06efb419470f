/*
 * Checks how stored, pinched and stepped row heights are clamped, and when they collapse into the
 * stored 0 that means fitting.
 */
import { expect, it } from 'vitest';
import {
  heightFromZoomLevel,
  renderedCellHeight,
  settledCellHeight,
  zoomInTarget,
  zoomLevelFromHeight,
  zoomOutTarget,
} from './cellHeights';

const UNMEASURED = 0;
const FIT = 0;

it.each([
  [FIT, UNMEASURED, 25],
  [FIT, 40, 40],
  [20, 40, 40],
  [50, 40, 50],
  [200, 40, 120],
])('draws a stored height of %d, where %d fits, as %d', (stored, fit, drawn) => {
  expect(renderedCellHeight(stored, fit)).toBe(drawn);
});

// With 40 fitting, the tolerance reaches 40 * 1.02 = 40.8, so 40.9 is kept as it is.
it.each([
  [40.8, 40, FIT],
  [40.9, 40, 40.9],
  [130, 40, 120],
  [30, UNMEASURED, 30],
])('stores a pinched height of %d, where %d fits, as %d', (height, fit, kept) => {
  expect(settledCellHeight(height, fit)).toBe(kept);
});

it.each([
  [25, 27.5],
  [26, 27.5],
  [27.5, 30],
  [119, 120],
  [120, 120],
])('zooms in from %d to %d', (shown, target) => {
  expect(zoomInTarget(shown)).toBe(target);
});

// 22.5 is level -1, so the next is level -2, or 20, which fits. From 2.5 the next step would be 0,
// which also means fitting.
it.each([
  [25, UNMEASURED, 22.5],
  [22.5, 20, FIT],
  [40, 30, 37.5],
  [2.5, UNMEASURED, FIT],
  [3, UNMEASURED, 2.5],
])('zooms out from %d, where %d fits, to %d', (shown, fit, target) => {
  expect(zoomOutTarget(shown, fit)).toBe(target);
});

// Halves round up: 21.25 is level -1.5 and becomes -1.
it('counts zoom levels from the default height', () => {
  expect([-3, 0, 4].map((level) => zoomLevelFromHeight(heightFromZoomLevel(level)))).toEqual([-3, 0, 4]);
  expect([26.2, 26.25, 21.25].map(zoomLevelFromHeight)).toEqual([0, 1, -1]);
});
