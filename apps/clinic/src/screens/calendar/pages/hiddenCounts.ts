/*
 * Holds the counts of items on hidden days by kind, and turns them into one Arabic phrase. The
 * kinds with items are worded one by one, then joined by the caller's list formatter.
 */
import { sayCount } from '#/utils/sayCount';
import type { CalendarItemKind } from '../items/calendarItemKinds';

export type HiddenDayCounts = Record<CalendarItemKind, number>;

/**
 * Shared, so copy it before counting, as `createItemPages` does: it increments its counts in
 * place.
 */
export const EMPTY_HIDDEN_DAY_COUNTS: Readonly<HiddenDayCounts> = { appointment: 0, task: 0, blocked: 0, event: 0 };

/**
 * The forms for one and two contain the number in words; the others are bare nouns.
 */
const WORDS = {
  appointment: { one: 'موعد واحد', two: 'موعدان', few: 'مواعيد', many: 'موعدًا', other: 'موعد' },
  task: { one: 'مهمة واحدة', two: 'مهمتان', few: 'مهام', many: 'مهمة', other: 'مهمة' },
  blocked: {
    one: 'فترة واحدة بلا مواعيد',
    two: 'فترتان بلا مواعيد',
    few: 'فترات بلا مواعيد',
    many: 'فترة بلا مواعيد',
    other: 'فترة بلا مواعيد',
  },
  event: { one: 'حدث واحد', two: 'حدثان', few: 'أحداث', many: 'حدثًا', other: 'حدث' },
};
/** The order of the kinds in the text. */
const KINDS = ['appointment', 'task', 'blocked', 'event'] as const;

export type SummaryFormat = {
  formatNumber: (count: number) => string;
  listFormatter: Pick<Intl.ListFormat, 'format'>;
};

/** "موعدان ومهمة واحدة"; null if nothing is hidden. */
export const formatHiddenDaySummary = (counts: HiddenDayCounts, { formatNumber, listFormatter }: SummaryFormat) => {
  // Zero counts are dropped first, so no form for zero is needed.
  const texts = KINDS.filter((kind) => counts[kind] > 0).map((kind) =>
    sayCount(counts[kind], WORDS[kind], formatNumber),
  );
  return texts.length > 0 ? listFormatter.format(texts) : null;
};
