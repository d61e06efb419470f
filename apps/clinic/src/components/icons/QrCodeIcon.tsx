/*
 * Suggests a QR code with three corner squares and a scatter of short lines. Segments of .01 show
 * as dots, because LineDrawing gives lines round caps.
 */
import { Path, Rect } from 'react-native-svg';
import type { IconProps } from '../Icon';
import { LineDrawing } from './LineDrawing';

/**
 * The fourth corner has no square; the path fills it.
 */
const CORNERS = [
  [3, 3],
  [16, 3],
  [3, 16],
] as const;

export const QrCodeIcon = (props: IconProps) => (
  <LineDrawing {...props}>
    {CORNERS.map(([x, y]) => (
      <Rect key={`${x} ${y}`} x={x} y={y} width={5} height={5} rx={1} />
    ))}
    <Path d="M21 16h-3a2 2 0 0 0-2 2v3M21 21v.01M12 7v3a2 2 0 0 1-2 2H7M3 12h.01M12 3h.01M12 16v.01M16 12h1M21 12v.01M12 21v-1" />
  </LineDrawing>
);
