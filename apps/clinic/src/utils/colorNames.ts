/*
 * Offers the preset colours and puts any six-digit colour into Arabic words. The colour is turned
 * into hue, saturation and lightness; nearly grey ones are named by lightness alone, the others by
 * hue, then shade, then paleness.
 */
import { hexToRgb, rgbToHsl } from './colorMaths';

export const PRESET_COLORS = [
  '#ef4444',
  '#f97316',
  '#f59e0b',
  '#eab308',
  '#84cc16',
  '#22c55e',
  '#14b8a6',
  '#06b6d4',
  '#3b82f6',
  '#6366f1',
  '#8b5cf6',
  '#a855f7',
  '#d946ef',
  '#ec4899',
  '#f43f5e',
  '#78716c',
] as const;

export const drawPresetColor = () => PRESET_COLORS[Math.floor(Math.random() * PRESET_COLORS.length)];

/** Where a hue begins, in degrees, and what it is called. */
const HUES: readonly (readonly [number, string])[] = [
  [340, 'أحمر'],
  [310, 'وردي'],
  [275, 'بنفسجي'],
  [250, 'نيلي'],
  [190, 'أزرق'],
  [160, 'سماوي'],
  [85, 'أخضر'],
  [65, 'أخضر ليموني'],
  [40, 'أصفر'],
  [15, 'برتقالي'],
  [0, 'أحمر'],
];

const shadeOf = (lightness: number) => {
  if (lightness < 15) return 'داكن جدًا';
  if (lightness < 35) return 'داكن';
  if (lightness > 85) return 'فاتح جدًا';
  return lightness > 65 ? 'فاتح' : undefined;
};

/** What people call a colour: "أزرق فاتح". */
export const getColorName = (hex: string | null | undefined): string => {
  const rgb = hex && /^#?[\da-f]{6}$/i.test(hex) ? hexToRgb(hex) : undefined;
  if (!rgb) return 'بدون لون';
  const { hue, saturation, lightness } = rgbToHsl(rgb);
  const shade = shadeOf(lightness);
  // So little colour makes the hue meaningless. #78716c, at about 5.3, just escapes and is called
  // a pale orange.
  if (saturation < 5) {
    if (lightness < 10) return 'أسود';
    if (lightness > 90) return 'أبيض';
    return ['رمادي', shade].filter(Boolean).join(' ');
  }
  // The first match wins, so `HUES` must run from high to low and end at 0. #f43f5e has a hue near
  // 350 and is red by the entry at 340.
  const name = HUES.find(([from]) => (hue + 360) % 360 >= from)?.[1];
  return [name, shade, saturation < 15 && 'باهت'].filter(Boolean).join(' ');
};
