import { startOfDay } from 'date-fns';
import type { CalendarSearchRow } from './CalendarSearchRow';
import { searchRowWhen } from './searchRowWhen';

export type SearchListItem =
  { kind: 'header'; key: string; label: string } | { kind: 'result'; key: string; row: CalendarSearchRow };

const LABELS = {
  today: 'اليوم',
  upcoming: 'القادمة',
  past: 'السابقة',
  similar: 'لمرضى آخرين',
  named: 'من جدول الطبيب أو الكرسي',
} as const;
type Group = keyof typeof LABELS;

const groupOf = (row: CalendarSearchRow, today: Date): Group => {
  const { firstDay, lastDay } = searchRowWhen(row);
  if (lastDay < today) return 'past';
  return firstDay > today ? 'upcoming' : 'today';
};

/** Groups results under headings, coming ones first: a search is mostly for the next appointment. */
export const searchListItems = (rows: readonly CalendarSearchRow[], now: Date): SearchListItem[] => {
  const today = startOfDay(now);
  // Results by the name of a doctor or chair come last. If the first row is one, all are, and need no separate heading.
  const isMixed = !rows[0]?.is_of_named;
  const groups = new Map<Group, SearchListItem[]>((Object.keys(LABELS) as Group[]).map((group) => [group, []]));
  for (const row of rows) {
    const group = isMixed && row.is_of_named ? 'named' : row.is_similar ? 'similar' : groupOf(row, today);
    groups.get(group)?.push({ kind: 'result', key: row.key, row });
  }
  return [...groups].flatMap(([group, results]): SearchListItem[] =>
    results.length > 0 ? [{ kind: 'header', key: `header:${group}`, label: LABELS[group] }, ...results] : [],
  );
};
