import type { WidgetVariant } from './HomeWidget';

/** The largest that fits; where none does, the smallest is cut. They come in the order of their sizes. */
export const chooseVariant = (variants: readonly WidgetVariant[], { width, height }: WidgetVariant['size']) => {
  const fitting = variants.findLast(({ size }) => size.width <= width && size.height <= height) ?? variants[0];
  if (!fitting) throw new Error('A widget needs a picture');
  return fitting;
};
