import type { WidgetVariant } from './HomeWidget';

/** The largest variant that fits; where none does, the smallest, which is cut. They are ordered from small to large. */
export const chooseVariant = (variants: readonly WidgetVariant[], { width, height }: WidgetVariant['size']) => {
  const fitting = variants.findLast(({ size }) => size.width <= width && size.height <= height) ?? variants[0];
  if (!fitting) throw new Error('A widget needs a picture');
  return fitting;
};
