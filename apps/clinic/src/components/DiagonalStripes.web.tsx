import { type DiagonalStripesProps, measureStripes } from './stripes';

/** A gradient is one box for the browser, where a drawing would be ten. */
export function DiagonalStripes({ base, accent, ...sizes }: DiagonalStripesProps) {
  const { tileSize, width, isRising } = measureStripes(sizes);
  // Half a pixel between the colours keeps the edges smooth.
  const stops = `${accent} 0 ${width - 0.5}px, ${base} ${width}px ${tileSize - 0.5}px, ${accent} ${tileSize}px`;
  return (
    <div
      aria-hidden
      className="-z-10 pointer-events-none absolute inset-0 rounded-[inherit]"
      style={{ backgroundImage: `repeating-linear-gradient(${isRising ? -45 : 45}deg, ${stops})` }}
    />
  );
}
