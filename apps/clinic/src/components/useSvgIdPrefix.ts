import { useId } from 'react';

/**
 * Names the gradients, filters and clip paths of one drawing. Browsers look them up in the whole page, so two drawings
 * with the same names would both get the first one's.
 *
 *     const idOf = useSvgIdPrefix();
 *     <LinearGradient id={idOf('sky')}>…</LinearGradient><Rect fill={`url(#${idOf('sky')})`} />
 */
export const useSvgIdPrefix = () => {
  const prefix = useId().replace(/[^\w-]/g, '') || 'svg';
  return (localId: string) => `${prefix}-${localId}`;
};

/** For filters: browsers would otherwise mix their colours in another space than phones, and lighter. */
export const SRGB_FILTER_PROPS = { colorInterpolationFilters: 'sRGB' } as const;
