import {
  type ColorScheme,
  directionOf,
  hexToRgb,
  hslToRgb,
  luminanceForContrast,
  PAGE_BACKGROUNDS,
  type Rgb,
  relativeLuminance,
  rgbToHex,
  rgbToHsl,
  solveLightnessForLuminance,
} from './colorMaths';

const DEFAULT_COLOR = '#6b7280';
const DEFAULT_RGB: Rgb = { red: 107, green: 114, blue: 128 };

/** How much of the colour's saturation a role keeps, and its contrast to the page in each theme. */
const roles = {
  text: { maxSaturation: 70, light: 8.5, dark: 11.5 },
  textSub: { maxSaturation: 70, light: 6.2, dark: 9 },
  icon: { maxSaturation: 70, light: 4, dark: 4.6 },
  background: { maxSaturation: 60, light: 1.07, dark: 1.35 },
  highlighted: { maxSaturation: 60, light: 1.32, dark: 1.95 },
  border: { maxSaturation: 50, light: 3.08, dark: 3.28 },
  removeBackground: { maxSaturation: 55, light: 1.18, dark: 1.65 },
} as const;

/** The colours in which a label, a chair or a calendar block is drawn, as style values. */
export type LabelColors = Readonly<Record<keyof typeof roles, string>>;

const cache = new Map<string, LabelColors>();

/** Readable colours from the one that a person chose. */
export const getAccessibleLabelColors = (
  color: string | null | undefined,
  scheme: ColorScheme = 'light',
): LabelColors => {
  const base = color || DEFAULT_COLOR;
  const key = `${base}|${scheme}`;
  const known = cache.get(key);
  if (known) return known;

  const { hue, saturation } = rgbToHsl(hexToRgb(base) ?? DEFAULT_RGB);
  const page = relativeLuminance(PAGE_BACKGROUNDS[scheme]);
  const colors = Object.fromEntries(
    Object.entries(roles).map(([role, { maxSaturation, ...contrast }]) => {
      const capped = Math.min(saturation, maxSaturation);
      const target = luminanceForContrast(page, contrast[scheme], directionOf(scheme));
      const lightness = solveLightnessForLuminance(hue, capped, target);
      const { red, green, blue } = hslToRgb({ hue, saturation: capped, lightness });
      return [role, `rgb(${red}, ${green}, ${blue})`];
    }),
  ) as LabelColors;
  cache.set(key, colors);
  return colors;
};

/** A colour for what has none of its own: always the same for the same text. */
export const generateStableHexColor = (text: string) => {
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  return rgbToHex(hslToRgb({ hue: Math.abs(hash) % 360, saturation: 65, lightness: 45 }));
};
