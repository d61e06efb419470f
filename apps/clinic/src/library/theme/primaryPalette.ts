import {
  type ColorScheme,
  directionOf,
  hexToRgb,
  PAGE_BACKGROUNDS,
  type Rgb,
  rgbToHex,
  rgbToHsl,
  shadeAtContrast,
} from '#/utils/colorMaths';

/** The contrast of each shade to the page: the same shade reads alike in every clinic's colour. */
const contrasts = {
  '0': { light: 1.02, dark: 1.05 },
  '50': { light: 1.06, dark: 1.14 },
  '100': { light: 1.14, dark: 1.35 },
  '200': { light: 1.35, dark: 1.75 },
  '300': { light: 1.75, dark: 2.4 },
  '400': { light: 2.7, dark: 3.4 },
  '500': { light: 4.6, dark: 4.7 },
  '600': { light: 6, dark: 6.1 },
  '700': { light: 7.8, dark: 7.7 },
  '800': { light: 10.4, dark: 9.6 },
  '900': { light: 13.2, dark: 12.2 },
  '950': { light: 15.8, dark: 14.2 },
} as const;

export type Shade = keyof typeof contrasts;
const shades = Object.keys(contrasts).sort((a, b) => Number(a) - Number(b)) as Shade[];

const shadeOf = (primary: Rgb, scheme: ColorScheme, shade: Shade) => {
  const { hue, saturation } = rgbToHsl(primary);
  return shadeAtContrast(hue, saturation, PAGE_BACKGROUNDS[scheme], contrasts[shade][scheme], directionOf(scheme));
};

/** One shade of the clinic's colour; null without a valid colour. */
export const derivePrimaryHex = (primary: string | null | undefined, scheme: ColorScheme, shade: Shade) => {
  const rgb = primary ? hexToRgb(primary) : null;
  return rgb && rgbToHex(shadeOf(rgb, scheme, shade));
};

/** The clinic's palette as style variables, each value three channels such as "12 132 121". */
export const derivePrimaryPaletteVars = (
  primary: string | null | undefined,
  scheme: ColorScheme,
): Record<string, string> | null => {
  const rgb = primary ? hexToRgb(primary) : null;
  if (!rgb) return null;
  return Object.fromEntries(
    shades.map((shade) => {
      const { red, green, blue } = shadeOf(rgb, scheme, shade);
      return [`--color-primary-${shade}`, `${red} ${green} ${blue}`];
    }),
  );
};
