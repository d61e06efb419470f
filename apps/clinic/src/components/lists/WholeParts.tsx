import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';

/** Parts short facts on a line. Wide spaces: close to a number it would be one of its zeros. */
export const DOT = '\u2002·\u2002';

type Props = {
  /** The parts, the most telling first: what finds no room is left out from the end. */
  children: ReactNode;
  /** Stands after something else on its line: the first part has a dot before it too, and may be left out. */
  isContinued?: boolean;
  /** Where there is much room: the last part, such as a note, may end in "…" if a good deal of it is seen. */
  canShortenLast?: boolean;
  className?: string;
  textClassName?: string;
};

/**
 * One line of short facts, none of which is cut: parts that don't fit break to a second line, which nobody sees. Only a
 * text that is alone too long for the line ends in "…". It takes the width that it is given, not that of its parts.
 *
 *     <WholeParts>
 *       {date}
 *       {teeth.length > 0 && <TreatmentTeeth toothIdsArray={teeth} />}
 *       <SearchHighlightedText text={doctor} numberOfLines={1} className="text-typography-500 text-xs" />
 *     </WholeParts>
 */
export function WholeParts({ children, isContinued = false, canShortenLast = false, className, textClassName }: Props) {
  const parts = Children.toArray(children);
  const shortened = canShortenLast ? parts.length - 1 : undefined;
  if (parts.length === 0) return null;
  const look = mergeClasses('text-typography-500 text-xs', textClassName);
  return (
    <View className={className}>
      {/* As high as a line is at the chosen font size. */}
      <Text aria-hidden className={look}>
        {'\u200b'}
      </Text>
      {/* The marks above letters need some room, and the second line has to begin below it. */}
      <View className="absolute inset-x-0 -top-1 -bottom-1 flex-row flex-wrap items-center gap-y-2 overflow-hidden py-1">
        {/* What follows it breaks where it doesn't fit, even the first part: below a line that is as high as any. */}
        {isContinued && (
          <Text aria-hidden className={look}>
            {'\u200b'}
          </Text>
        )}
        {parts.map((part, index) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: two facts may read the same, and a part is its place
            key={index}
            className={mergeClasses(
              'flex-row items-center',
              !isContinued && 'max-w-full',
              index === shortened && 'max-w-max grow basis-40',
            )}
          >
            {(isContinued || index > 0) && (
              <Text aria-hidden className={mergeClasses('shrink-0', look)}>
                {DOT}
              </Text>
            )}
            {typeof part === 'string' ? (
              <Text numberOfLines={1} className={mergeClasses('min-w-0 shrink', look)}>
                {part}
              </Text>
            ) : (
              part
            )}
          </View>
        ))}
      </View>
    </View>
  );
}
