/*
 * Offers preset discs and a gradient in which any point stands for a colour. Both ways end in
 * `onChange` with a colour string, and the parent passes it back as `value`, from which the
 * preview, the spoken name and the marker's place are derived. Nothing is stored here, so the
 * marker moves only when the parent accepts the colour. The gradient is hidden from screen
 * readers, while the discs and the name remain available to them.
 */
import { View } from 'react-native';
import { Defs, LinearGradient, Rect, Stop, Svg } from 'react-native-svg';
import { hexToRgb, hslToRgb, rgbToHex, rgbToHsl } from '../utils/colorMaths';
import { getColorName, PRESET_COLORS } from '../utils/colorNames';
import { mergeClasses } from '../utils/mergeClasses';
import { ColorSwatches } from './ColorSwatches';
import { Text } from './Text';
import { useDrag } from './useDrag';
import { useSvgIdPrefix } from './useSvgIdPrefix';

/**
 * Evenly spaced around the colour wheel, 60° apart, which is what lets a horizontal position be
 * read as a hue: green is stop 2 of 6, a third of the way, and so is hue 120 of 360. Changing the
 * spacing would part the picture from the picked colour.
 */
const HUES = ['#ff0000', '#ffff00', '#00ff00', '#00ffff', '#0000ff', '#ff00ff', '#ff0000'];

/** Every hue from left to right, from white through the pure colour down to black. */
export const GradientBackground = () => {
  // SVG ids are shared by the whole page on the web, so two pickers with fixed ids could fill from
  // each other's gradients.
  const idOf = useSvgIdPrefix();
  // The second rectangle lays white, then black, over the hues. A quarter of the way down, white
  // at half strength over red gives about (255, 128, 128), whose lightness of 75 is what
  // `onFollow` computes for that height.
  return (
    <Svg width="100%" height="100%">
      <Defs>
        <LinearGradient id={idOf('hues')} x1="0" y1="0" x2="1" y2="0">
          {HUES.map((color, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: red stands at both ends
            <Stop key={index} offset={index / (HUES.length - 1)} stopColor={color} />
          ))}
        </LinearGradient>
        <LinearGradient id={idOf('light')} x1="0" y1="0" x2="0" y2="1">
          <Stop offset={0} stopColor="#ffffff" stopOpacity={1} />
          <Stop offset={0.5} stopColor="#ffffff" stopOpacity={0} />
          <Stop offset={0.5} stopColor="#000000" stopOpacity={0} />
          <Stop offset={1} stopColor="#000000" stopOpacity={1} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${idOf('hues')})`} />
      <Rect width="100%" height="100%" fill={`url(#${idOf('light')})`} />
    </Svg>
  );
};

/**
 * A drag can go on past the edge of the area; this holds it at the nearest edge colour.
 */
const clamp = (value: number) => Math.min(1, Math.max(0, value));

type Props = {
  value: string | null | undefined;
  onChange: (color: string) => void;
  disabled?: boolean;
  testID?: string;
};

/** Chooses a colour from the presets, or any other from a gradient. */
export function ColorPicker({ value, onChange, disabled = false, testID }: Props) {
  // Without a value there is no `hsl`, and the marker is left out.
  const rgb = value ? hexToRgb(value) : null;
  const hsl = rgb && rgbToHsl(rgb);

  const { ref, area, handle } = useDrag({
    isDisabled: disabled,
    // In an area 300 wide and 128 high, x = 100 and y = 32 give hue 120 and lightness 75, a light
    // green. Saturation is fixed at 100, so greys can't be picked here. The marker's `left` and
    // `top` reverse this sum and must change along with it.
    onFollow: ({ x, y, width, height }) => {
      const hue = clamp(x / width) * 360;
      const lightness = (1 - clamp(y / height)) * 100;
      onChange(rgbToHex(hslToRgb({ hue, saturation: 100, lightness })));
    },
  });

  // On the web, `touch-pan-y` lets a vertical swipe over the gradient scroll the page, while
  // `touch-none` on the marker leaves every direction to the drag. The marker's target is 44
  // pixels wide, larger than the ring that is seen.
  return (
    <View testID={testID} className={mergeClasses('gap-3', disabled && 'opacity-40')}>
      <View className="flex-row items-center gap-3">
        <View
          className="size-8 rounded-full border border-outline-300"
          style={{ backgroundColor: value ?? undefined }}
        />
        <Text role="status" className="text-sm">
          {getColorName(value)}
        </Text>
      </View>
      <ColorSwatches label="الألوان" colors={PRESET_COLORS} value={value} onChange={onChange} isDisabled={disabled} />
      <View ref={ref} aria-hidden className="h-32 w-full touch-pan-y overflow-hidden rounded-md" {...area}>
        <GradientBackground />
        {hsl && (
          <View
            className="absolute size-[44px] touch-none items-center justify-center"
            style={{
              left: `${(hsl.hue / 360) * 100}%`,
              top: `${100 - hsl.lightness}%`,
              transform: [{ translateX: '-50%' }, { translateY: '-50%' }],
            }}
            {...handle}
          >
            <View
              pointerEvents="none"
              className="size-[24px] rounded-full border-2 border-white shadow-md"
              style={{ backgroundColor: value ?? undefined }}
            />
          </View>
        )}
      </View>
    </View>
  );
}
