import { type StyleProp, type TextProps, View, type ViewStyle } from 'react-native';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import type { PalmerMark, ToothId } from './toothIds';
import { palmerPositionNames, palmerPositions, sortPalmerTexts } from './toothNumbers';

export const textSizes = {
  '2xs': 'text-2xs',
  xs: 'text-xs',
  sm: 'text-sm',
  md: 'text-base',
  lg: 'text-lg',
  xl: 'text-xl',
  '2xl': 'text-2xl',
  '3xl': 'text-3xl',
  '4xl': 'text-4xl',
  '5xl': 'text-5xl',
  '6xl': 'text-6xl',
} as const;
export type TextSize = keyof typeof textSizes;

/** Borders on the two sides where the quadrant meets its neighbours, and margins of the same width on the others. */
const corners: Readonly<Record<PalmerMark, string>> = {
  '┘': 'mt-[2px] ml-[2px] border-r-2 border-b-2',
  '└': 'mt-[2px] mr-[2px] border-b-2 border-l-2',
  '┐': 'mb-[2px] ml-[2px] border-t-2 border-r-2',
  '┌': 'mr-[2px] mb-[2px] border-t-2 border-l-2',
};

type PalmerTextsProps = Omit<TextProps, 'style' | 'children'> & {
  /** Teeth of the quadrant `position`. */
  value: readonly ToothId[];
  position: PalmerMark;
  size?: TextSize;
  textClassName?: string;
  /** The style of the box, as `className` is; `textClassName` is for the text. */
  style?: StyleProp<ViewStyle>;
};

/** The teeth of one quadrant in its corner of Palmer's cross. */
export function PalmerTexts({
  value,
  position,
  size = 'md',
  className,
  textClassName,
  style,
  ...text
}: PalmerTextsProps) {
  const texts = sortPalmerTexts(value, position);
  return (
    <View
      style={style}
      className={mergeClasses('border-typography-800 px-1 [direction:ltr]', corners[position], className)}
    >
      <Text
        role="img"
        aria-label={`${texts.join(' ')} ${palmerPositionNames[position]}`}
        {...text}
        className={mergeClasses(textClassName, 'text-center font-mono', textSizes[size], 'leading-tight')}
      >
        {texts.join('')}
      </Text>
    </View>
  );
}

/** A placeholder for the boxes in the formatted list. No label contains this character. */
const BOXES = '\0';

type PalmerJoinedListProps = {
  /** The names of complete sets, such as "all upper teeth". */
  labels: readonly string[];
  grouped: ReadonlyMap<PalmerMark, readonly ToothId[]>;
  listFormatter: Pick<Intl.ListFormat, 'format'>;
  size?: TextSize;
  textClassName?: string;
};

/** Complete sets by name, then the other teeth in the corners of their quadrants. */
export function PalmerJoinedList({
  labels,
  grouped,
  listFormatter,
  size = 'md',
  textClassName,
}: PalmerJoinedListProps) {
  const hasBoxes = grouped.size > 0;
  const [text] = listFormatter.format(hasBoxes ? [...labels, BOXES] : labels).split(BOXES);
  return (
    <View className="max-w-full flex-row flex-wrap items-center gap-1">
      {Boolean(text) && (
        <Text numberOfLines={1} className={mergeClasses('max-w-full', textClassName, textSizes[size])}>
          {text}
        </Text>
      )}
      {hasBoxes && (
        <View className="max-w-full flex-row flex-wrap items-center justify-end gap-1 [direction:ltr]">
          {palmerPositions.map((mark) => {
            const group = grouped.get(mark);
            return (
              group && (
                <PalmerTexts key={mark} value={group} position={mark} size={size} textClassName={textClassName} />
              )
            );
          })}
        </View>
      )}
    </View>
  );
}
