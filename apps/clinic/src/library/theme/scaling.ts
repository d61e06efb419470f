/*
 * Turns two settings of the user, density and font size, into style variables in pixels. Each
 * setting is resolved to a factor, the factor is applied to a table of default sizes, and the
 * result is an observable record that changes with the settings, the user or the pointer. Density
 * affects only spaces and font size only texts and their line heights, so one can change without
 * the other being built again.
 */
import { observable } from '@legendapp/state';
import { hasMouse } from '#/device/pointer';
import { userSetting$ } from '../storage/userSetting';

/**
 * 'auto' leaves the choice to the pointer: compact with a mouse, comfortable without.
 */
export type DensityMode = 'auto' | 'comfortable' | 'compact';
export type FontSizeMode = 'xs' | 'sm' | 'md' | 'lg' | 'xl';

export const COMPACT_SCALAR = 0.82;
export const COMFORTABLE_SCALAR = 1;
export const DEFAULT_FONT_SIZE_MODE: FontSizeMode = 'md';
export const FONT_SIZE_SCALARS: Readonly<Record<FontSizeMode, number>> = {
  xs: 0.85,
  sm: 0.92,
  md: 1,
  lg: 1.1,
  xl: 1.2,
};
/** Texts are drawn a little smaller than `FONT_SIZE_DEFAULTS` says. */
const BASE_FONT_SCALAR = 0.95;

/** Four pixels a step of the spacing scale. */
export const SPACING_DEFAULTS: Readonly<Record<string, string>> = Object.fromEntries(
  [
    0.5, 1, 1.5, 2, 2.5, 3, 3.5, 4, 5, 6, 7, 8, 9, 10, 11, 12, 14, 16, 20, 24, 28, 32, 36, 40, 44, 48, 52, 56, 60, 64,
    72, 80, 96,
  ].map((step) => [String(step), `${step * 4}px`]),
);

/** Size and line height of each text size, in pixels. */
export const FONT_SIZE_DEFAULTS = {
  '2xs': [10, 14],
  xs: [12, 16],
  sm: [14, 20],
  base: [16, 24],
  lg: [18, 28],
  xl: [20, 28],
  '2xl': [24, 32],
  '3xl': [30, 36],
  '4xl': [36, 40],
  '5xl': [48, 48],
  '6xl': [60, 60],
  '7xl': [72, 72],
  '8xl': [96, 96],
  '9xl': [128, 128],
} as const;

/**
 * A bare period can't stand in the name of a style variable, so step "0.5" becomes `--s-0_5`. Only
 * the first period is replaced; no key has more.
 */
const variableName = (prefix: string) => (key: string) => `--${prefix}-${key.replace('.', '_')}`;
export const spacingVarName = variableName('s');
export const fontSizeVarName = variableName('fs');
export const lineHeightVarName = variableName('lh');

export const parsePx = (length: string) => Number.parseFloat(length);
/**
 * Rounds to hundredths of a pixel: 16 × 0.82 gives "13.12px".
 */
const scalePx = (pixels: number, scalar: number) => `${Math.round(pixels * scalar * 100) / 100}px`;

export const buildSpacingVars = (scalar: number): Record<string, string> =>
  Object.fromEntries(
    Object.entries(SPACING_DEFAULTS).map(([key, length]) => [spacingVarName(key), scalePx(parsePx(length), scalar)]),
  );

export const buildFontSizeVars = (scalar: number): Record<string, string> =>
  Object.fromEntries(
    Object.entries(FONT_SIZE_DEFAULTS).flatMap(([key, [size, lineHeight]]) => [
      [fontSizeVarName(key), scalePx(size, scalar)],
      [lineHeightVarName(key), scalePx(lineHeight, scalar)],
    ]),
  );

export const densityMode$ = userSetting$<DensityMode>('uiDensity', 'auto');
export const fontSizeMode$ = userSetting$<FontSizeMode>('uiFontSize', DEFAULT_FONT_SIZE_MODE);
/**
 * Holds what the device reports at load; `startTheme` keeps it up to date afterwards.
 */
export const isMouseDrivenUi$ = observable(hasMouse());

/**
 * A stored value other than the two explicit modes is treated like 'auto'. The pointer is read
 * only in that case, so plugging in a mouse changes nothing for a user who has chosen.
 */
export const resolvedDensity$ = observable<'compact' | 'comfortable'>(() => {
  const mode = densityMode$.get();
  if (mode === 'compact' || mode === 'comfortable') return mode;
  return isMouseDrivenUi$.get() ? 'compact' : 'comfortable';
});
export const densityScalar$ = observable<number>(() =>
  resolvedDensity$.get() === 'compact' ? COMPACT_SCALAR : COMFORTABLE_SCALAR,
);
/**
 * The fallback catches stored modes that the table lacks; without it the factor would be undefined
 * and each size "NaNpx".
 */
export const fontSizeScalar$ = observable<number>(
  () => FONT_SIZE_SCALARS[fontSizeMode$.get()] ?? FONT_SIZE_SCALARS[DEFAULT_FONT_SIZE_MODE],
);
/** The factor between `FONT_SIZE_DEFAULTS` and the sizes on the screen. */
export const textScalar$ = observable<number>(() => fontSizeScalar$.get() * BASE_FONT_SCALAR);
export const spacingVars$ = observable(() => buildSpacingVars(densityScalar$.get()));
export const fontSizeVars$ = observable(() => buildFontSizeVars(textScalar$.get()));
