export type ArrowKey = 'ArrowUp' | 'ArrowDown' | 'ArrowLeft' | 'ArrowRight';

/** The index to which an arrow key leads in a grid; at its edge, the same index. */
export const nextIndex = (index: number, key: ArrowKey, columns: number, count: number, isRtl: boolean): number => {
  const forward = isRtl ? 1 : -1;
  const step = { ArrowUp: -columns, ArrowDown: columns, ArrowLeft: forward, ArrowRight: -forward }[key];
  const next = index + step;
  return next >= 0 && next < count ? next : index;
};
