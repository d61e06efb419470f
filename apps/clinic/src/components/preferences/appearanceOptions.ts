/*
 * Lists the choices for theme, density and font size in the order in which they are declared, with
 * Arabic labels and, where a label alone says too little, a description.
 */
import type { DensityMode, FontSizeMode } from '#/library/theme/scaling';
import type { ThemeMode } from '#/library/theme/themeMode';
import type { PreferenceOption } from './PreferenceHeading';

/**
 * `THEME_TILES` is made from this list and keeps its order.
 */
export const THEME_MODE_OPTIONS: readonly PreferenceOption<ThemeMode>[] = [
  { value: 'system', label: 'تلقائي', description: 'حسب النظام' },
  { value: 'light', label: 'فاتح' },
  { value: 'dark', label: 'داكن' },
];

/**
 * "auto" describes what it leads to: compact with a mouse, spacious with touch.
 */
export const DENSITY_OPTIONS: readonly PreferenceOption<DensityMode>[] = [
  { value: 'auto', label: 'تلقائي', description: 'مضغوط عند استخدام الفأرة، وواسع عند استخدام اللمس.' },
  {
    value: 'comfortable',
    label: 'واسع',
    description: 'مسافات أوسع وأزرار أكبر، مناسبة للّمس والشاشات الصّغيرة.',
  },
  {
    value: 'compact',
    label: 'مضغوط',
    description: 'مسافات أقل لعرض محتوًى أكثر على الشاشة، مناسب للأجهزة المكتبيّة والفأرة.',
  },
];

/** From the smallest to the largest. */
export const FONT_SIZE_OPTIONS: readonly PreferenceOption<FontSizeMode>[] = [
  { value: 'xs', label: 'صغير جدًا' },
  { value: 'sm', label: 'صغير' },
  { value: 'md', label: 'افتراضي' },
  { value: 'lg', label: 'كبير' },
  { value: 'xl', label: 'كبير جدًا' },
];
