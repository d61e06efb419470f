import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Text } from '../Text';

/** Separates short facts. Its spaces are wide: close to a number, the dot would look like an Arabic zero. */
export const DOT = '\u2002·\u2002';

type Props = {
  /** The parts, the most important first: those without room are left out from the end. */
  children: ReactNode;
  /** Something else precedes the parts: the first one has a dot before it, too, and may be left out. */
  isContinued?: boolean;
  /** The last part, such as a note, may be cut with "…" if there is room for a good deal of it. */
  canShortenLast?: boolean;
  className?: string;
  textClassName?: string;
};

/**
 * One line of short facts, none of which is cut: parts that don't fit wrap to a second line, which is clipped. Only a
 * text that is too long for a whole line ends in "…". The width is that of the parent, not of the parts.
 *
 *     <WholeParts>
 *       {date}
 *       {teeth.length > 0 && <TreatmentTeeth toothIdsArray={teeth} />}
 *       <SearchHighlightedText text={doctor} numberOfLines={1} className="text-typography-500 text-xs" />
 *     </WholeParts>
 */
export function WholeParts({ children, isContinued = false, canShortenLast = false, className, textClassName }: Props) {
  // React leaves out null and false by itself, but not the empty text of `doctor && …`.
  const parts = Children.toArray(children).filter((part) => part !== '');
  const shortened = canShortenLast ? parts.length - 1 : undefined;
  if (parts.length === 0) return null;
  const look = mergeClasses('text-typography-500 text-xs', textClassName);
  return (
    <View className={className}>
      {/* An empty text gives the box the height of one line. */}
      <Text aria-hidden className={look}>
        {'\u200b'}
      </Text>
      {/* The padding is for marks above letters; the gap keeps the second line out of sight. */}
      <View className="absolute inset-x-0 -top-1 -bottom-1 flex-row flex-wrap items-center gap-y-2 overflow-hidden py-1">
        {/* An empty first item lets even the first part wrap to the second line. */}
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
