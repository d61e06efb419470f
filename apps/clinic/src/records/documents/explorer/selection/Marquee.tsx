import { View } from 'react-native';
import { type MarqueeOptions, useMarqueeSelection } from './useMarqueeSelection';

/**
 * The box that a mouse draws to select documents. It must stand last in the area. As a component of its own, it alone
 * renders while the box grows.
 */
export function Marquee({ onHits, ...options }: MarqueeOptions & { onHits: (ids: string[]) => void }) {
  const box = useMarqueeSelection(options, onHits);
  if (!box) return null;
  const { left, top, right, bottom } = box;
  return (
    <View
      pointerEvents="none"
      testID="selection-marquee"
      className="absolute z-10 rounded-xs border border-primary-600 bg-primary-600/15"
      style={{ left, top, width: right - left, height: bottom - top }}
    />
  );
}
