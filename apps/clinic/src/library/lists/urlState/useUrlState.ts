import { useValue } from '@legendapp/state/react';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import { timeZone$ } from '#/library/locale/deviceLocale';
import type { UrlParsers, UrlValues } from './UrlParser';
import { readUrlValues, writeUrlValues } from './urlValues';
import { useOwnParams } from './useOwnParams';

/**
 * Values that live in the screen's address: they survive a reload, come back with the back button and can be linked
 * to. Keep `parsers` the same record. With `clinicId` they are dropped when another clinic is chosen.
 * `useRestoreUrlStateOnFocus` gives a list its last ones back. A page that its layout draws needs a `PageAddress`
 * around it, and one in a panel, beside the page that has the address, an `EmbeddedAddress`.
 *
 *     const [{ status, doctors }, setFilters] = useUrlState(taskFilterParsers, organizationId);
 *     setFilters({ status: null });
 */
export const useUrlState = <const Parsers extends UrlParsers>(parsers: Parsers, clinicId?: string | null) => {
  type Values = UrlValues<Parsers>;
  const { own, setParams } = useOwnParams(Object.keys(parsers), clinicId);
  const text = JSON.stringify(own);
  const timeZone = useValue(timeZone$);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a day in the address is read by the local clock
  const values = useMemo(() => readUrlValues(parsers, JSON.parse(text)), [text, parsers, timeZone]);

  // For two changes in a row: the second must be based on the first, though the address is not updated yet.
  const latest = useRef(values);
  useEffect(() => {
    latest.current = values;
  }, [values]);

  const setValues = useCallback(
    (change: Partial<Values> | ((current: Values) => Partial<Values>)) => {
      const changed = typeof change === 'function' ? change(latest.current) : change;
      latest.current = { ...latest.current, ...changed };
      setParams(writeUrlValues(parsers, changed));
    },
    [parsers, setParams],
  );
  return [values, setValues] as const;
};
