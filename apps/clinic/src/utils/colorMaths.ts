/*
 * Finds colours by their hue, their saturation and the contrast that they must reach.
 */

export type Rgb = { red: number; green: number; blue: number };
export type Hsl = { hue: number; saturation: number; lightness: number };
export type ColorScheme = 'light' | 'dark';
/** On which side of the reference a colour is sought. */
export type Direction = 'lighter' | 'darker';

const BISECTION_STEPS = 16;

/** The page of each theme: what every contrast is measured against. */
export const PAGE_BACKGROUNDS: Readonly<Record<ColorScheme, Rgb>> = {
  light: { red: 255, green: 255, blue: 255 },
  dark: { red: 28, green: 28, blue: 30 },
};

export const directionOf = (scheme: ColorScheme): Direction => (scheme === 'dark' ? 'lighter' : 'darker');

/** Exactly six digits after at most one "#"; null for anything else. */
export const hexToRgb = (text: string): Rgb | null => {
  const digits = /^#?([0-9a-f]{6})$/i.exec(text)?.[1];
  if (!digits) return null;
  const value = Number.parseInt(digits, 16);
  return { red: value >> 16, green: (value >> 8) & 255, blue: value & 255 };
};

export const rgbToHex = ({ red, green, blue }: Rgb) =>
  `#${[red, green, blue].map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`;

export const rgbToHsl = ({ red, green, blue }: Rgb): Hsl => {
  const [r, g, b] = [red / 255, green / 255, blue / 255];
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const lightness = (max + min) / 2;
  const range = max - min;
  if (range === 0) return { hue: 0, saturation: 0, lightness: lightness * 100 };
  const saturation = range / (lightness > 0.5 ? 2 - max - min : max + min);
  const sixth = max === r ? (g - b) / range + (g < b ? 6 : 0) : max === g ? (b - r) / range + 2 : (r - g) / range + 4;
  return { hue: sixth * 60, saturation: saturation * 100, lightness: lightness * 100 };
};

export const hslToRgbExact = ({ hue, saturation, lightness }: Hsl): Rgb => {
  const s = saturation / 100;
  const l = lightness / 100;
  const k = (((hue % 360) + 360) % 360) / 360;
  if (s === 0) return { red: l * 255, green: l * 255, blue: l * 255 };
  const q = l < 0.5 ? l * (1 + s) : l + s - l * s;
  const p = 2 * l - q;
  const channel = (position: number) => {
    const t = position < 0 ? position + 1 : position > 1 ? position - 1 : position;
    if (t < 1 / 6) return (p + (q - p) * 6 * t) * 255;
    if (t < 1 / 2) return q * 255;
    return (t < 2 / 3 ? p + (q - p) * (2 / 3 - t) * 6 : p) * 255;
  };
  return { red: channel(k + 1 / 3), green: channel(k), blue: channel(k - 1 / 3) };
};

export const hslToRgb = (color: Hsl): Rgb => {
  const { red, green, blue } = hslToRgbExact(color);
  return { red: Math.round(red), green: Math.round(green), blue: Math.round(blue) };
};

const linear = (channel: number) => {
  const c = channel / 255;
  return c <= 0.03928 ? c / 12.92 : ((c + 0.055) / 1.055) ** 2.4;
};

export const relativeLuminance = ({ red, green, blue }: Rgb) =>
  0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);

/** From 1 to 21, whichever of the two is lighter. */
export const contrastRatio = (a: Rgb, b: Rgb) => {
  const [low = 0, high = 0] = [relativeLuminance(a), relativeLuminance(b)].sort((x, y) => x - y);
  return (high + 0.05) / (low + 0.05);
};

/** The luminance at which a colour has the ratio to the reference; black or white where it can't be reached. */
export const luminanceForContrast = (reference: number, ratio: number, direction: Direction) => {
  const luminance = direction === 'lighter' ? ratio * (reference + 0.05) - 0.05 : (reference + 0.05) / ratio - 0.05;
  return Math.min(1, Math.max(0, luminance));
};

export const solveLightnessForLuminance = (hue: number, saturation: number, target: number) => {
  let [low, high] = [0, 100];
  for (let step = 0; step < BISECTION_STEPS; step++) {
    const middle = (low + high) / 2;
    if (relativeLuminance(hslToRgbExact({ hue, saturation, lightness: middle })) < target) low = middle;
    else high = middle;
  }
  return (low + high) / 2;
};

/** The colour of a hue and saturation that has the wanted contrast to the reference. */
export const shadeAtContrast = (
  hue: number,
  saturation: number,
  reference: Rgb,
  ratio: number,
  direction: Direction,
) => {
  const target = luminanceForContrast(relativeLuminance(reference), ratio, direction);
  return hslToRgb({ hue, saturation, lightness: solveLightnessForLuminance(hue, saturation, target) });
};
