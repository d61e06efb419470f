import type { DiagonalStripesProps } from './DiagonalStripes';

/** A gradient is one box for the browser, where a drawing would be ten. */
export function DiagonalStripes({
  base,
  accent,
  tileSize = 12,
  accentFraction = 0.3,
  rotationDeg = 45,
}: DiagonalStripesProps) {
  const width = Math.max(1, Math.round(tileSize * accentFraction));
  // Half a pixel between the colours keeps the edges smooth.
  const stops = `${accent} 0 ${width - 0.5}px, ${base} ${width}px ${tileSize - 0.5}px, ${accent} ${tileSize}px`;
  return (
    <div
      aria-hidden
      className="-z-10 pointer-events-none absolute inset-0 rounded-[inherit]"
      style={{ backgroundImage: `repeating-linear-gradient(${rotationDeg < 90 ? -45 : 45}deg, ${stops})` }}
    />
  );
}
