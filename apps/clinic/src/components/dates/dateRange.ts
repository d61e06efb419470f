/*
 * Turns taps on calendar days into ranges, tells where a day stands in a range, and prints or
 * names finished ranges. All of it is pure: tapRangeDay takes a draft and returns the next one,
 * which the caller keeps and hands to rangeDayPosition when it draws the days. Presets hold
 * functions of today instead of dates, so their spans move along with the day on which they are
 * asked, and findMatchingPreset goes the other way, from a range to its preset.
 */
import { noonOf, type PlainDate, Temporal } from '#/utils/plainDates';

export type PlainDateRange = { start: PlainDate; end: PlainDate };
/** A range while it is being chosen: nothing yet, its first day, or both. */
export type RangeDraft = { start: PlainDate | null; end: PlainDate | null };
export const EMPTY_RANGE_DRAFT: RangeDraft = { start: null, end: null };
export type RangeDayPosition = 'none' | 'single' | 'start' | 'end' | 'inside';

const isBefore = (one: PlainDate, other: PlainDate) => Temporal.PlainDate.compare(one, other) < 0;
const inOrder = (one: PlainDate, other: PlainDate): PlainDateRange =>
  isBefore(other, one) ? { start: other, end: one } : { start: one, end: other };

export const draftFromRange = (range: PlainDateRange | null): RangeDraft => range ?? EMPTY_RANGE_DRAFT;

export const tapRangeDay = (
  { start, end }: RangeDraft,
  day: PlainDate,
): { draft: RangeDraft; completed: PlainDateRange | null } => {
  // An empty draft and a finished one both begin anew here, so a third tap drops the range before
  // it and completes nothing.
  if (!start || end) return { draft: { start: day, end: null }, completed: null };
  // The second tap may lie before the first, and a second tap on the same day completes a range of
  // one day.
  const completed = inOrder(start, day);
  return { draft: completed, completed };
};

/** Where a day stands in a range; while its second day is missing, the hovered one stands in for it. */
export const rangeDayPosition = (
  day: PlainDate,
  { start, end }: RangeDraft,
  hoverDate: PlainDate | null = null,
): RangeDayPosition => {
  if (!start) return 'none';
  // Without an end and a hovered day, the start stands for both ends, so a lone first day is
  // 'single'. Ordering matters for the hover too: with a start on the 20th and the pointer on the
  // 15th, the 15th is the 'start'.
  const range = inOrder(start, end ?? hoverDate ?? start);
  const [isStart, isEnd] = [day.equals(range.start), day.equals(range.end)];
  if (isStart && isEnd) return 'single';
  if (isStart) return 'start';
  if (isEnd) return 'end';
  return isBefore(range.start, day) && isBefore(day, range.end) ? 'inside' : 'none';
};

export const formatPlainDateRange = ({ start, end }: PlainDateRange, locale: string) => {
  const short = new Intl.DateTimeFormat(locale, { day: 'numeric', month: 'short' });
  const long = new Intl.DateTimeFormat(locale, { day: 'numeric', month: 'short', year: 'numeric' });
  if (start.equals(end)) return long.format(noonOf(start));
  const first = start.year === end.year ? short : long;
  return `${first.format(noonOf(start))} – ${long.format(noonOf(end))}`;
};

export type DateRangePreset = { label: (today: PlainDate) => string; range: (today: PlainDate) => PlainDateRange };

const monthOf = (day: PlainDate): PlainDateRange => ({
  start: day.with({ day: 1 }),
  end: day.with({ day: day.daysInMonth }),
});
const fixed = (label: string, range: DateRangePreset['range']): DateRangePreset => ({ label: () => label, range });

export const DEFAULT_DATE_RANGE_PRESETS: readonly DateRangePreset[] = [
  fixed('اليوم', (today) => ({ start: today, end: today })),
  fixed('أمس', (today) => {
    const yesterday = today.subtract({ days: 1 });
    return { start: yesterday, end: yesterday };
  }),
  fixed('آخر سبعة أيام', (today) => ({ start: today.subtract({ days: 6 }), end: today })),
  fixed('هذا الشهر', monthOf),
  fixed('الشهر الماضي', (today) => monthOf(today.subtract({ months: 1 }))),
  fixed('هذه السنة', (today) => ({
    start: today.with({ month: 1, day: 1 }),
    end: today.with({ month: 12, day: 31 }),
  })),
];

/** A past month, which is labelled by its name. */
export const recentMonthPreset = (monthsAgo: number, locale: string): DateRangePreset => {
  const formatter = new Intl.DateTimeFormat(locale, { month: 'long' });
  // The day is set to the first before the months are subtracted, so 31 March with one month ago
  // gives 1 February.
  const month = (today: PlainDate) => today.with({ day: 1 }).subtract({ months: monthsAgo });
  return {
    label: (today) => formatter.format(noonOf(month(today))),
    range: (today) => monthOf(month(today)),
  };
};

/**
 * The added months start two back, because the defaults already hold this month and the last one.
 * With a count of 2 in March, January and December follow.
 */
export const withRecentMonthPresets = (count: number, locale: string): readonly DateRangePreset[] => [
  ...DEFAULT_DATE_RANGE_PRESETS,
  ...Array.from({ length: count }, (_, index) => recentMonthPreset(index + 2, locale)),
];

export const findMatchingPreset = (
  range: PlainDateRange | null,
  today: PlainDate,
  presets: readonly DateRangePreset[],
) =>
  presets.find((preset) => {
    const { start, end } = preset.range(today);
    return range !== null && start.equals(range.start) && end.equals(range.end);
  });
