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
  /** As far as the list has read them; none where they don't stand under their days. */
  rows: Rows;
};

type Options = SummedList & {
  /** Adds up what the list shows of the days. */
  createBuildQuery: (asked: SummedDays) => BuildQuery<DayRow>;
  /** What the query depends on, beside what it is given. */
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

/** What each day of a list of money comes to. A search shows only some of a day's rows: then there are no sums. */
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
  // Those of the former rows stay until the sums of more rows are there.
  const kept = useRef<{ asked: string; sums: DaySums }>(undefined);
  if (sums) kept.current = { asked, sums };
  return !isSearched && kept.current?.asked === asked ? kept.current.sums : NONE;
};
