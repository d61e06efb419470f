/*
 * Shows a few colours as a radio group of discs, with a ring and a check mark on the chosen one.
 * The choice is derived from `value` on each render, and a press reports the disc's own colour to
 * the parent. Moving by keyboard is left to the shared radio helpers.
 */
import Check from 'lucide-react-native/icons/check';
import { Pressable, View } from 'react-native';
import { contrastRatio, hexToRgb } from '../utils/colorMaths';
import { getColorName } from '../utils/colorNames';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { radioKeys, radioTabIndex } from './radioKeys';

type Props = {
  label: string;
  /**
   * Entries must be in lower case, since `value` is lowered before the comparison and these are
   * not. They must also be distinct, because each serves as its disc's key.
   */
  colors: readonly string[];
  value: string | null | undefined;
  onChange: (color: string) => void;
  isDisabled?: boolean;
  testID?: string;
};

const WHITE = { red: 255, green: 255, blue: 255 };
/** The contrast that the check mark needs, as any icon does; text needs more. */
const MARK_CONTRAST = 3;

/**
 * Picks a black mark where white would be hard to see. Yellow has a contrast of about 1.07 with
 * white and gets black; pure blue has about 8.6 and gets white. A colour that `hexToRgb` can't
 * read counts as not pale.
 */
const isPale = (color: string) => {
  const rgb = hexToRgb(color);
  return Boolean(rgb && contrastRatio(rgb, WHITE) < MARK_CONTRAST);
};

/** A choice of one colour among a few, drawn as discs. */
export function ColorSwatches({ label, colors, value, onChange, isDisabled = false, testID }: Props) {
  const chosen = value?.toLowerCase();
  // False when `value` is empty or lies outside the list, as with a colour from a gradient.
  // `radioTabIndex` gets this with the disc's position, so that a group without a choice can still
  // be told apart.
  const hasChoice = colors.some((color) => color === chosen);
  return (
    <View role="radiogroup" aria-label={label} testID={testID} className="flex-row flex-wrap gap-3" {...radioKeys()}>
      {colors.map((color, index) => {
        const isChosen = color === chosen;
        return (
          <Pressable
            key={color}
            role="radio"
            aria-checked={isChosen}
            tabIndex={radioTabIndex(isChosen, index === 0, hasChoice)}
            aria-label={getColorName(color)}
            disabled={isDisabled}
            hitSlop={4}
            onPress={() => onChange(color)}
            className="size-9 items-center justify-center rounded-full"
            style={{ backgroundColor: color }}
          >
            {isChosen && (
              <>
                <View className="absolute -inset-1 rounded-full border-2 border-typography-900" />
                <Icon as={Check} className={mergeClasses('size-5', isPale(color) ? 'text-black' : 'text-white')} />
              </>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}
