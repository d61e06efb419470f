/*
 * Draws stripes as a small SVG tile that repeats over the parent's whole area. The measures come
 * from `measureStripes`, and the same three lines serve both directions, as their heights are
 * mirrored for falling stripes.
 */
import { StyleSheet, View } from 'react-native';
import { Defs, Line, Pattern, Rect, Svg } from 'react-native-svg';
import { type DiagonalStripesProps, measureStripes } from './stripes';
import { useSvgIdPrefix } from './useSvgIdPrefix';

/** Fills its parent with diagonal stripes. */
export function DiagonalStripes({ base, accent, ...sizes }: DiagonalStripesProps) {
  const { tileSize, width, isRising } = measureStripes(sizes);
  // Stripes at 45° that are `tileSize` apart meet the tile's edge √2 times as far apart: 10 gives
  // 14.14, rounded to 14. The minimum of 2 keeps the tile from shrinking to nothing.
  const side = Math.max(2, Math.round(tileSize * Math.SQRT2));
  // The corners belong to the stripes of the neighbouring tiles.
  const lines = [
    [0, side, side, 0],
    [-1, 1, 1, -1],
    [side - 1, side + 1, side + 1, side - 1],
  ] as const;
  const id = useSvgIdPrefix()('stripes');
  // With a side of 14, the diagonal from (0, 14) to (14, 0) becomes one from (0, 0) to (14, 14).
  const yOf = (y: number) => (isRising ? y : side - y);
  return (
    <View aria-hidden pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Svg width="100%" height="100%">
        <Defs>
          <Pattern id={id} patternUnits="userSpaceOnUse" width={side} height={side}>
            <Rect width={side} height={side} fill={base} />
            {lines.map(([x1, y1, x2, y2]) => (
              <Line key={x1} x1={x1} y1={yOf(y1)} x2={x2} y2={yOf(y2)} stroke={accent} strokeWidth={width} />
            ))}
          </Pattern>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}
