import { useCallback } from 'react';
import { useCSSVariable } from 'uniwind';

const VARIABLES = [1, 2, 3, 4, 5, 6].map((place) => `--color-chart-${place}`);

/** The colour of a series by its place, in the theme in force. Sum up what comes after the sixth. */
export const useChartColors = () => {
  const colors = useCSSVariable(VARIABLES);
  return useCallback((index: number) => String(colors[index % colors.length]), [colors]);
};
