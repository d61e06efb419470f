/*
 * Draws an SVG as large as its parent and fills it with evenly spaced colours, from the top left
 * to the bottom right.
 */
import { View, type ViewProps } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { useSvgIdPrefix } from '../useSvgIdPrefix';

/**
 * Give at least two colours, all different: offsets divide by the count less one, and each colour
 * is its stop's key. Three colours lie at 0, 0.5 and 1.
 */
type Props = Pick<ViewProps, 'style'> & { colors: readonly string[] };

/** Fills its parent with a gradient, from one corner to the opposite one. */
export function GradientLayer({ colors, style }: Props) {
  // In browsers `url(#…)` searches the whole page, and one button draws two layers, so they need
  // different ids.
  const id = useSvgIdPrefix()('colors');
  return (
    <View className="absolute inset-0" style={style}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
            {colors.map((color, index) => (
              <Stop key={color} offset={String(index / (colors.length - 1))} stopColor={color} />
            ))}
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}
