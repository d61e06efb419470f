export type DiagonalStripesProps = {
  base: string;
  accent: string;
  tileSize?: number;
  /** The stripe's share of a tile. */
  accentFraction?: number;
  /** From 90 on, the stripes fall the other way. */
  rotationDeg?: number;
};

/** Computes the measures in points, for phones and browsers alike. */
export const measureStripes = ({
  tileSize = 12,
  accentFraction = 0.3,
  rotationDeg = 45,
}: Omit<DiagonalStripesProps, 'base' | 'accent'>) => ({
  tileSize,
  width: Math.max(1, Math.round(tileSize * accentFraction)),
  isRising: rotationDeg < 90,
});
