import { useCSSVariable } from 'uniwind';
import type { ChartItem } from './DonutChart';

/** As many as the legend shows without scrolling. */
const MOST_PARTS = 10;

/** The first parts of a ring, and all others merged into one, so that the total stays the same. */
export const useFirstParts = <Part extends ChartItem>(
  parts: readonly Part[],
  nameOfOthers: string,
): readonly (Part | ChartItem)[] => {
  const color = String(useCSSVariable('--color-background-500'));
  if (parts.length <= MOST_PARTS) return parts;
  const others = parts.slice(MOST_PARTS - 1);
  const value = others.reduce((sum, part) => sum + part.value, 0);
  return [...parts.slice(0, MOST_PARTS - 1), { name: nameOfOthers, value, color }];
};
