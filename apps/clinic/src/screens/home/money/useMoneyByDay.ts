/*
 * Turns the rows of a live query into one entry for each day of the month, with zeros where a
 * series has no row. The query is built only once a currency is known. Its rows are laid over the
 * days, and the finished month goes into a ref, which bridges the time in which the next one is
 * being read.
 */
import { useMemo, useRef } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import type { PlainDate } from '#/utils/plainDates';
import { createBuildMoneyByDayQuery, type SeriesName } from './moneyByDayQueries';

export type MoneyDay = { date: PlainDate } & Record<SeriesName, number>;
type Period = { firstDay: PlainDate; start: Date; end: Date };

type MoneyByDay = { organizationId: string; currency: string; days: MoneyDay[] };

/** Every day of the month with its money in one currency; undefined until it is read. */
export const useMoneyByDay = ({ firstDay, start, end }: Period, currency: string | undefined) => {
  const { organizationId } = useOrganization();
  const build = useMemo(
    () => (currency ? createBuildMoneyByDayQuery(start, end, currency, organizationId) : skipToken),
    [start, end, currency, organizationId],
  );
  const { data } = useLiveQuery(build, 'dashboard:money-by-day');
  const days = useMemo(
    () =>
      data &&
      Array.from({ length: firstDay.daysInMonth }, (_, index): MoneyDay => {
        const date = firstDay.add({ days: index });
        const day = { date, income: 0, expenses: 0, expectedIncome: 0, expectedExpenses: 0 };
        for (const { series, daily_amount, transaction_date } of data) {
          // A row dated on the 5th fills the entry of index 4. Rows are not added up: of two with
          // the same day and series, the later would replace the earlier.
          if (transaction_date === date.toString()) day[series] = daily_amount;
        }
        return day;
      }),
    [data, firstDay],
  );
  // The former currency's money stays until that of the next one is read.
  const kept = useRef<MoneyByDay>(undefined);
  // The currency is kept beside its days, since it may differ from the one now asked for. The
  // organization is kept to withhold the month after a switch to another one.
  if (days && currency) kept.current = { organizationId, currency, days };
  return kept.current?.organizationId === organizationId ? kept.current : undefined;
};
