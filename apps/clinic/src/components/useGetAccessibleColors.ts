import { useCallback } from 'react';
import { useResolvedTheme } from '../library/theme/themeMode';
import { getAccessibleLabelColors } from '../utils/labelColorUtils';

/** Makes readable colours from those that people chose, for the theme in force. */
export const useGetAccessibleColors = () => {
  const theme = useResolvedTheme();
  return useCallback((color: string | null | undefined) => getAccessibleLabelColors(color, theme), [theme]);
};
