import { useMemo } from 'react';
import { useResolvedTheme } from '#/library/theme/themeMode';

// The suggestions keep their own colours, whatever the clinic's.
export const GRADIENT_COLORS = {
  light: ['#7c3aed', '#6366f1', '#3b82f6'],
  dark: ['#a78bfa', '#818cf8', '#60a5fa'],
} as const;
/** The same stops moved by one: faded in and out over the first, the colours seem to flow. */
export const GRADIENT_COLORS_B = {
  light: ['#6366f1', '#3b82f6', '#7c3aed'],
  dark: ['#818cf8', '#60a5fa', '#a78bfa'],
} as const;
export const BRAND_COLOR = { light: '#7c3aed', dark: '#a78bfa' } as const;
/** Covers the gradient inside the ring of an outlined button. */
export const SURFACE_COLOR = { light: 'rgb(255, 255, 255)', dark: 'rgb(28, 28, 30)' } as const;

export const useGradientColors = () => {
  const theme = useResolvedTheme();
  return useMemo(
    () => ({
      theme,
      colors: GRADIENT_COLORS[theme],
      colorsB: GRADIENT_COLORS_B[theme],
      brandColor: BRAND_COLOR[theme],
      surfaceColor: SURFACE_COLOR[theme],
    }),
    [theme],
  );
};
