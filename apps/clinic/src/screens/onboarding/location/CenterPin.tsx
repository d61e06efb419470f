/*
 * Draws a pin over the whole map area and shifts it up so that its tip, not its middle, points at
 * the centre. A small flat shadow stays on the centre itself.
 */
import { View } from 'react-native';
import { Circle, Path, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';

/**
 * The path's tip is at the bottom of the view box, at (12, 24). Lifting the centred drawing by
 * half its size, 18, puts that tip on the middle; the shift must follow the size.
 */
const SIZE = 36;

/** Marks the middle of a map with its tip, and lets every touch through to it. */
export function CenterPin() {
  const [fill, edge] = useCSSVariable(['--color-primary-600', '--color-background-0']).map(String);
  return (
    <View testID="map-pin" aria-hidden pointerEvents="none" className="absolute inset-0 items-center justify-center">
      <View className="absolute h-1 w-3 rounded-full bg-scrim" />
      <View style={{ transform: [{ translateY: -SIZE / 2 }] }}>
        <Svg width={SIZE} height={SIZE} viewBox="0 0 24 24">
          <Path
            d="M12 24C12 24 3 15.2 3 9a9 9 0 0 1 18 0C21 15.2 12 24 12 24Z"
            fill={fill}
            stroke={edge}
            strokeWidth={1.2}
            strokeLinejoin="round"
          />
          <Circle cx={12} cy={9} r={3.2} fill={edge} />
        </Svg>
      </View>
    </View>
  );
}
