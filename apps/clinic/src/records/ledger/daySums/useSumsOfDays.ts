import { startOfDay } from 'date-fns';
import { useMemo, useRef } from 'react';
import type { BuildQuery } from '#/library/data/LiveQuery';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { exclusiveEndOfLocalDate } from '#/utils/exclusiveEndOfLocalDate';
import type { TransactionListRow } from '../list/TransactionListRow';
import { dayOf } from '../rows/transactionListItems';
import type { DaySums } from './DaySumPill';
import type { LedgerDay, SummedDays, sumsOfDays } from './sumsOfDays';

type DayRow = Awaited<ReturnType<ReturnType<typeof sumsOfDays>['execute']>>[number];
type Rows = readonly Pick<TransactionListRow, 'paid_at'>[];

export type SummedList = {
  searchText: string;
  displayCurrency: string;
  /** The rows loaded so far; none if the list isn't grouped by day. */
  rows: Rows;
};

type Options = SummedList & {
  /** Builds the query for the totals of the given days. */
  createBuildQuery: (asked: SummedDays) => BuildQuery<DayRow>;
  /** What the query depends on, besides its arguments. */
  keys: readonly unknown[];
};

const NONE: DaySums = new Map();

const daysOf = (rows: Rows): LedgerDay[] => {
  const days: LedgerDay[] = [];
  for (const { paid_at: paidAt } of rows) {
    const last = days.at(-1);
    if (!paidAt || (last && paidAt >= last[1] && paidAt < last[2])) continue;
    const start = startOfDay(paidAt);
    days.push([dayOf(paidAt), start.toISOString(), exclusiveEndOfLocalDate(start)]);
  }
  return days;
};

/**
 * The net total of each day in a list of money. There are none during a search, which shows only some rows of a day.
 */
export const useSumsOfDays = ({ createBuildQuery, keys, searchText, displayCurrency, rows }: Options): DaySums => {
  const { timeZone } = useLocale();
  const isSearched = searchText.trim() !== '';
  // biome-ignore lint/correctness/useExhaustiveDependencies: the days begin at this zone's midnight
  const days = useMemo(() => JSON.stringify(isSearched ? [] : daysOf(rows)), [isSearched, rows, timeZone]);
  const asked = JSON.stringify([keys, displayCurrency, timeZone]);
  // Compared by their JSON: the filters may be new objects at every render, and so may rows of the same days.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `asked` names all that it takes
  const build = useMemo(
    () => (days === '[]' ? skipToken : createBuildQuery({ displayCurrency, days: JSON.parse(days) })),
    [asked, days],
  );
  const { data } = useLiveQuery(build, 'ledger:day-sums');
  const sums = useMemo(
    () =>
      data &&
      new Map(
        data.map((day) => [
          day.group_date,
          {
            total: day.total,
            currency: displayCurrency,
            missing: day.missing_conversions,
            isCreditApart: day.credit_difference !== 0,
          },
        ]),
      ),
    [data, displayCurrency],
  );
  // While the totals for more rows are being computed, the previous ones stay.
  const kept = useRef<{ asked: string; sums: DaySums }>(undefined);
  if (sums) kept.current = { asked, sums };
  return !isSearched && kept.current?.asked === asked ? kept.current.sums : NONE;
};
