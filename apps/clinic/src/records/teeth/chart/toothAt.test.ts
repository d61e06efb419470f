import { expect, it } from 'vitest';
import { permanentToothIds, primaryToothIds } from '../toothIds';
import { CHART_SIZE } from './chartSize';
import { toothAt } from './toothAt';
import { toothShapes } from './toothShapes';

const all = [...permanentToothIds, ...primaryToothIds];

/** Points on the outline’s curves. Their control points would not do: some are outside the crown. */
const edgeOf = (outline: string) => {
  const numbers = (outline.match(/[\d.]+/g) ?? []).map(Number);
  const edge: [number, number][] = [];
  for (let i = 0; i + 7 < numbers.length; i += 6) {
    for (const t of [0, 0.25, 0.5, 0.75]) {
      const at = (axis: number) =>
        [(1 - t) ** 3, 3 * (1 - t) ** 2 * t, 3 * (1 - t) * t ** 2, t ** 3].reduce(
          (sum, share, point) => sum + share * (numbers[i + 2 * point + axis] ?? 0),
          0,
        );
      edge.push([at(0), at(1)]);
    }
  }
  return edge;
};

it('assigns every point of a crown’s edge, and its number, to that tooth', () => {
  for (const toothId of all) {
    const { outline, numberAt } = toothShapes[toothId];
    const missed = [...edgeOf(outline), numberAt].filter((point) => toothAt(point, all) !== toothId);
    expect([toothId, missed]).toEqual([toothId, []]);
  }
});

it.each([
  // Between two neighbours, a little to one side of the middle.
  [[143.9, 10], 'Tooth11'],
  [[145.1, 10], 'Tooth21'],
  // Beside the arch.
  [[35, 290], 'Tooth45'],
  // In the middle of the mouth.
  [[CHART_SIZE.width / 2, CHART_SIZE.height / 2], undefined],
  [[-30, 180], undefined],
] as const)('assigns a press at %j to %s', (point, toothId) => {
  expect(toothAt(point, all)).toBe(toothId);
});

it('finds only the teeth that are shown', () => {
  const point = [93, 78] as const;
  expect([toothAt(point, all), toothAt(point, permanentToothIds)]).toEqual(['Tooth53', 'Tooth14']);
});
