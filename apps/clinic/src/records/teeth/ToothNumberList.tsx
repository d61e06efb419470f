import { useMemo } from 'react';
import { Text as PartOfText, View } from 'react-native';
import { HighlightedSubstrings } from '#/components/HighlightedText';
import {
  ResponsiveTooltip,
  ResponsiveTooltipProvider,
  ResponsiveTooltipTriggerText,
} from '#/components/layers/ResponsiveTooltip';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { TeethSelectContent } from './chart/TeethSelectContent';
import { PalmerJoinedList, type TextSize, textSizes } from './PalmerTexts';
import { TeethIcon } from './TeethIcon';
import type { ToothId, ToothNumberingSystem } from './toothIds';
import { findToothNumberMatches, groupToothIdsByPosition, summarizeToothIds } from './toothNumbers';
import { useResolvedToothNumberingSystem } from './useToothNumberingSystem';
import { useToothNumbersTextFor } from './useToothNumbersText';

const RIGHT_TO_LEFT_MARK = '\u200f';

type LookProps = {
  value: readonly ToothId[];
  numberingSystem: ToothNumberingSystem;
  size?: TextSize;
  bold?: boolean;
  textClassName?: string;
  /** Its tooth numbers are highlighted; not in Palmer's notation. */
  searchTerm?: string;
};

type Props = LookProps & {
  /** Whether a tooltip shows the teeth on a chart. */
  hasTooltip?: boolean;
  className?: string;
  testID?: string;
};

/** Up to so many teeth always fit on the line. */
const FEW_TEETH = 3;

/** Splits the text before each tooth and each name of a complete set, but not within such a name. */
const BETWEEN_PARTS = /(?= (?![ء-ي]{2}))|(?= وكل)/;

const WITHOUT_TOOLTIP = { mode: 'tooltip', isDisabled: true } as const;

/** A list of teeth on one line, in the given numbering system. */
export function ToothNumberListFor({ hasTooltip = true, className, testID, ...look }: Props) {
  const { value, numberingSystem } = look;
  const Numbers = numberingSystem === 'palmer' ? PalmerNumbers : PlainNumbers;
  if (!hasTooltip) {
    return (
      <ResponsiveTooltipProvider value={WITHOUT_TOOLTIP}>
        <View testID={testID} pointerEvents="none" className={mergeClasses('max-w-full shrink', className)}>
          <Numbers {...look} />
        </View>
      </ResponsiveTooltipProvider>
    );
  }
  return (
    <ResponsiveTooltip
      title="الأسنان المشمولة"
      iconComponent={TeethIcon}
      placement="left top"
      className={mergeClasses('max-w-full shrink flex-row', className)}
      size="md"
      bubbleClassName="min-h-[300px] w-[300px] justify-center rounded-lg border border-outline-100 bg-surface"
      trigger={(props, { mode }) => (
        <View {...props} testID={testID} tabIndex={mode === 'tooltip' ? 0 : undefined} className="max-w-full shrink">
          <Numbers {...look} />
        </View>
      )}
    >
      {({ mode }) => (
        // Hidden, because screen readers read a tooltip as a description: they would list every tooth of the chart.
        <View
          aria-hidden={mode === 'tooltip'}
          className={mode === 'tooltip' ? undefined : 'min-h-[400px] justify-center'}
        >
          <TeethSelectContent value={value} numberingSystem={numberingSystem} readOnly />
        </View>
      )}
    </ResponsiveTooltip>
  );
}

/** A list of teeth on one line, in the clinic's numbering system unless another is given. */
export const ToothNumberList = ({
  numberingSystem,
  ...props
}: Omit<Props, 'numberingSystem'> & Partial<Pick<Props, 'numberingSystem'>>) => (
  <ToothNumberListFor {...props} numberingSystem={useResolvedToothNumberingSystem(numberingSystem)} />
);

function PlainNumbers({
  value,
  numberingSystem,
  size = 'md',
  bold = false,
  textClassName,
  searchTerm = '',
}: LookProps) {
  // With a Latin letter at the start, the whole list would run from left to right.
  const text = useToothNumbersTextFor(value, numberingSystem).replace(/^(?=[A-T])/, RIGHT_TO_LEFT_MARK);
  const look = mergeClasses(bold && 'font-semibold', textClassName, textSizes[size]);
  const highlight = (part: string) => ({ string: part, ranges: findToothNumberMatches(part, searchTerm) });
  if (value.length <= FEW_TEETH) {
    return (
      <HighlightedSubstrings
        {...highlight(text)}
        textComponent={ResponsiveTooltipTriggerText}
        numberOfLines={1}
        className={look}
      />
    );
  }
  return (
    <ResponsiveTooltipTriggerText numberOfLines={1} className={look}>
      {/* Browsers truncate these inline blocks as a whole. In plain text, "…" could cut a number in two. */}
      {text.split(BETWEEN_PARTS).map((part, index) => (
        <HighlightedSubstrings
          // biome-ignore lint/suspicious/noArrayIndexKey: the names of whole jaws share words
          key={index}
          {...highlight(part)}
          textComponent={PartOfText}
          // A name that is too long by itself is shortened.
          className="web:inline-block web:max-w-full web:overflow-x-clip web:text-ellipsis web:whitespace-pre"
        />
      ))}
    </ResponsiveTooltipTriggerText>
  );
}

function PalmerNumbers({ value, size, bold = false, textClassName }: LookProps) {
  const listFormatter = useLocale().listFormatterOf('conjunction');
  const { labels, grouped } = useMemo(() => {
    const { labels, remaining } = summarizeToothIds(value);
    return { labels, grouped: groupToothIdsByPosition(remaining) };
  }, [value]);
  return (
    <PalmerJoinedList
      labels={labels}
      grouped={grouped}
      listFormatter={listFormatter}
      size={size}
      textClassName={mergeClasses(bold && 'font-semibold', textClassName)}
    />
  );
}
