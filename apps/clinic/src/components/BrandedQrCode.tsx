/*
 * Turns a text into a QR code with the app's symbol over its centre. The encoded grid becomes a
 * single SVG path, and the symbol lies above it in a white frame, so its edge stays apart from the
 * dark squares. The path is worked out again only when `value` changes; `size` merely scales the
 * drawing.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { encode } from 'uqr';
import { mergeClasses } from '#/utils/mergeClasses';
import { SvgSymbol } from './icons/SvgSymbol';

type Props = {
  value: string;
  label?: string;
  size?: number;
  /** The outline of the symbol in the middle. */
  logoShape?: 'square' | 'circle';
  testID?: string;
};

/**
 * A share of the side, not of the area: at a size of 220 the symbol is 44 wide and covers about 4%
 * of the drawing, plus its white frame. A larger share uses up more of what level Q can restore.
 */
const SYMBOL_SHARE = 0.2;

/** Dark on white in both themes, as cameras expect. The code's error correction makes up for what the symbol covers. */
export function BrandedQrCode({ value, label, size = 220, logoShape = 'square', testID }: Props) {
  const { width, path } = useMemo(() => {
    const { data } = encode(value, { ecc: 'Q', border: 2 });
    // Each dark cell becomes a closed unit square, so x = 3, y = 2 gives `M3 2h1v1h-1z`. Light
    // cells return an empty array, which `flatMap` drops.
    const squares = data.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : [])));
    return { width: data.length, path: squares.join('') };
  }, [value]);
  const corners = logoShape === 'circle' ? 'rounded-full' : 'rounded-lg';
  return (
    <View
      role="img"
      aria-label={label}
      testID={testID}
      className="self-center rounded-xl border border-outline-200 bg-white p-3"
    >
      <Svg width={size} height={size} viewBox={`0 0 ${width} ${width}`}>
        <Path d={path} fill="#000" />
      </Svg>
      <View className="absolute inset-0 items-center justify-center">
        <View className={mergeClasses('bg-white p-0.5', corners)}>
          <View className={mergeClasses('overflow-hidden', corners)}>
            <SvgSymbol width={size * SYMBOL_SHARE} height={size * SYMBOL_SHARE} />
          </View>
        </View>
      </View>
    </View>
  );
}
