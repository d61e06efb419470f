/*
 * Draws the month that holds `reached` as rows of weeks, for choosing either a single day or the
 * ends of a range. It keeps no selection of its own: focus is reported through `onReach`, a press
 * through `onChange`, and pointer or focus through `onHoverDate`, and the owner sends the outcome
 * back as props. The presence of `rangeDraft` switches the mode, which changes what counts as
 * chosen and whether a press completes the picker.
 */
import type { Ref } from 'react';
import { Pressable, View } from 'react-native';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { noonOf, type PlainDate, Temporal } from '#/utils/plainDates';
import { useInitialFocus } from '../layers/initialFocus';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { type RangeDraft, rangeDayPosition } from './dateRange';
import { getMonthWeeks, getWeekdayNames } from './monthGrid';

/**
 * Height of the weekday row; it is taken off `height` before the weeks share the rest.
 */
const HEADER = 40;
const NARROW_BELOW = 350;

type Props = {
  value: PlainDate | null;
  /** The day that Tab leads to; its month is shown. */
  reached: PlainDate;
  /**
   * Called when a day gains focus, not when it is pressed; a day of another month would make the
   * grid show that month.
   */
  onReach: (date: PlainDate) => void;
  onChange: (date: PlainDate) => void;
  width: number;
  height: number;
  /**
   * Called after `onChange`, and only where a single day is chosen.
   */
  onComplete?: () => void;
  /**
   * Days for which this is true can still be focused and reached, but a press on them reports
   * nothing.
   */
  isDateUnavailable?: (date: PlainDate) => boolean;
  /** Present where a range is chosen, not a single day. */
  rangeDraft?: RangeDraft;
  /**
   * Matters only with a `rangeDraft`, where it helps to decide how each day is tinted.
   */
  hoverDate?: PlainDate | null;
  onHoverDate?: (date: PlainDate) => void;
  weekStartsOn: Weekday;
};

/** The days of a month. */
export function DaySelectView({
  value,
  reached,
  onReach,
  onChange,
  width,
  height,
  onComplete,
  isDateUnavailable,
  rangeDraft,
  hoverDate = null,
  onHoverDate,
  weekStartsOn,
}: Props) {
  const { locale, datePickerFormatters, fullDateFormatter } = useLocale();
  const today = Temporal.Now.plainDateISO();
  // Given to the reached day alone, and not on touch screens.
  const initialFocus = useInitialFocus();
  const isTouch = useIsTouch();
  const weeks = getMonthWeeks(reached.year, reached.month, weekStartsOn);
  // The column is the key, since two weekdays may begin with the same letter.
  const weekdays = getWeekdayNames(locale, width < NARROW_BELOW ? 'narrow' : 'short', weekStartsOn).map(
    (name, column) => ({ name, column }),
  );
  // Rounding down keeps seven columns within `width`: 300 gives cells of 42 and a grid of 294,
  // which is why the outer view takes `cellWidth * 7` and not `width`.
  const cellWidth = Math.floor(width / 7);
  // Cells are never taller than wide, and shrink when the month has more weeks. With cells 42 wide
  // and a height of 280, five weeks allow 48 each and stay at 42, while six allow 40 and become 40
  // high. The round button takes this height for both of its sides.
  const cellHeight = Math.min(cellWidth, Math.floor((height - HEADER) / weeks.length));

  return (
    <View style={{ width: cellWidth * 7 }}>
      <View className="flex-row items-center border-outline-200 border-b" style={{ height: HEADER }}>
        {weekdays.map(({ name, column }) => (
          <Text
            key={column}
            aria-hidden
            className="text-center text-typography-500 text-xs"
            style={{ width: cellWidth }}
          >
            {name}
          </Text>
        ))}
      </View>
      {weeks.map((week) => (
        <View key={week.find(Boolean)?.toString()} className="flex-row">
          <View style={{ width: cellWidth * week.findIndex((date) => date !== null) }} />
          {week.flatMap((date) => {
            // Places outside the month are null and draw nothing. Those before the first day are
            // made up for by the single spacer above, so that day still stands under its weekday.
            if (!date) return [];
            const position = rangeDraft ? rangeDayPosition(date, rangeDraft, hoverDate) : 'none';
            // In a range only its ends count as chosen; the days inside get a tint but no filled
            // circle. Without a draft, the day equal to `value` is the chosen one.
            const isChosen = rangeDraft
              ? position !== 'none' && position !== 'inside'
              : value !== null && date.equals(value);
            const isUnavailable = isDateUnavailable?.(date) ?? false;
            const isReached = date.equals(reached);
            return (
              <View
                key={date.day}
                className={mergeClasses(
                  'items-center justify-center web:focus-within:z-10',
                  position !== 'none' && 'bg-primary-50',
                  position === 'inside' && 'bg-primary-100',
                )}
                style={{ width: cellWidth, height: cellHeight }}
              >
                <Pressable
                  ref={isReached && !isTouch ? (initialFocus as Ref<View>) : undefined}
                  role="button"
                  tabIndex={isReached ? 0 : -1}
                  aria-label={fullDateFormatter.format(noonOf(date))}
                  aria-pressed={isChosen}
                  testID={`day-${date.toString()}`}
                  // Not `disabled`, since arrow keys move over it.
                  aria-disabled={isUnavailable}
                  onPointerEnter={onHoverDate && (() => onHoverDate(date))}
                  onFocus={() => {
                    // Focus that lands on the day already reached must not report it again.
                    if (!isReached) onReach(date);
                    // Focus counts as hovering, so the range preview also follows somebody who
                    // moves by keyboard.
                    onHoverDate?.(date);
                  }}
                  onPress={() => {
                    // `aria-disabled` only announces the state and does not stop presses, so the
                    // check has to be made here.
                    if (isUnavailable) return;
                    onChange(date);
                    // One press does not settle a range, so in that mode completion is left to
                    // whoever keeps the draft.
                    if (!rangeDraft) onComplete?.();
                  }}
                  className={mergeClasses(
                    'items-center justify-center rounded-full active:bg-background-200 web:hover:bg-background-100',
                    date.equals(today) && 'bg-background-200',
                    isChosen && 'bg-primary-600 web:hover:bg-primary-700',
                    isUnavailable && 'opacity-40',
                  )}
                  style={{ width: cellHeight, height: cellHeight }}
                >
                  <Text
                    className={mergeClasses(
                      'font-num text-sm',
                      isChosen && 'font-num-bold text-background-0',
                      isUnavailable && 'text-typography-500',
                    )}
                  >
                    {datePickerFormatters.dayFormatter.format(noonOf(date))}
                  </Text>
                </Pressable>
              </View>
            );
          })}
        </View>
      ))}
    </View>
  );
}
