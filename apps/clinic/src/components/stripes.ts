export type DiagonalStripesProps = {
  base: string;
  accent: string;
  tileSize?: number;
  /** How much of a tile its stripe takes. */
  accentFraction?: number;
  /** From 90 on, the stripes fall the other way. */
  rotationDeg?: number;
};

/** In points, the same on every platform. */
export const measureStripes = ({
  tileSize = 12,
  accentFraction = 0.3,
  rotationDeg = 45,
}: Omit<DiagonalStripesProps, 'base' | 'accent'>) => ({
  tileSize,
  width: Math.max(1, Math.round(tileSize * accentFraction)),
  isRising: rotationDeg < 90,
});
