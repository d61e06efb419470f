/*
 * Adds to each theme option a miniature of its own mode.
 */
import { THEME_MODE_OPTIONS } from './appearanceOptions';
import { ThemePreview } from './ThemePreview';

export const THEME_TILES = THEME_MODE_OPTIONS.map((option) => ({
  ...option,
  preview: <ThemePreview mode={option.value} />,
}));
