import { useCallback } from 'react';
import { useCSSVariable } from 'uniwind';

const VARIABLES = Array.from({ length: 12 }, (_, index) => `--color-chart-${index + 1}`);

/** The colour of a series or of a part by its place, in the theme in force. After twelve, they repeat. */
export const useChartColors = () => {
  const colors = useCSSVariable(VARIABLES);
  return useCallback((index: number) => String(colors[index % colors.length]), [colors]);
};
