/*
 * Maps a font size to its index in `FONT_SIZE_OPTIONS` and back, since the slider works with
 * numbers and the caller with modes. It keeps no state: a move calls `onChange`, and the thumb and
 * the label follow once the parent passes the new `value`. The order of the options is thus the
 * order on the track.
 */
import { View } from 'react-native';
import type { FontSizeMode } from '#/library/theme/scaling';
import { Slider } from '../Slider';
import { Text } from '../Text';
import { FONT_SIZE_OPTIONS } from './appearanceOptions';

type Props = { value: FontSizeMode; onChange: (mode: FontSizeMode) => void; testID?: string };

const TITLE = 'حجم النص';
const LAST = FONT_SIZE_OPTIONS.length - 1;

export function FontSizeSlider({ value, onChange, testID = 'font-size-slider' }: Props) {
  // `findIndex` gives -1 for a value that isn't among the options; the slider then stands at 0,
  // its minimum.
  const position = Math.max(
    0,
    FONT_SIZE_OPTIONS.findIndex((option) => option.value === value),
  );
  const choose = (wanted: number) => {
    // An index that is outside the list or not whole finds no option and is ignored, as is the
    // mode that is already set.
    const mode = FONT_SIZE_OPTIONS[wanted]?.value;
    if (mode && mode !== value) onChange(mode);
  };
  const chosen = FONT_SIZE_OPTIONS[position]?.label;
  return (
    <View testID={testID} className="gap-1">
      <View className="flex-row items-center justify-between gap-2">
        <Text className="font-semibold text-sm">{TITLE}</Text>
        <Text testID={`${testID}-value`} className="text-sm text-typography-500">
          {chosen}
        </Text>
      </View>
      <View className="flex-row items-center gap-3">
        {/* The same width for every font size: otherwise the track would move while it is dragged. */}
        <Text className="min-w-14 text-xs">{FONT_SIZE_OPTIONS[0]?.label}</Text>
        <View className="flex-1">
          <Slider label={TITLE} min={0} max={LAST} value={position} valueText={chosen} onChange={choose} />
        </View>
        <View className="min-w-20 items-end">
          <Text className="text-lg">{FONT_SIZE_OPTIONS[LAST]?.label}</Text>
        </View>
      </View>
    </View>
  );
}
