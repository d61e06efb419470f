import { useRouter } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef } from 'react';
import type { UrlParser, UrlParsers, UrlValues } from './UrlParser';
import { useOwnParams } from './useOwnParams';

type AnyParser = UrlParser<unknown> & { defaultValue?: unknown };

/** The text of a value, or undefined for one that the address leaves out. */
const textOf = ({ serialize, eq, defaultValue }: AnyParser, value: unknown) => {
  if (value === null || value === undefined) return undefined;
  const text = serialize(value);
  if (defaultValue === undefined) return text;
  const isDefault = eq ? eq(value, defaultValue) : text === serialize(defaultValue);
  return isDefault ? undefined : text;
};

/**
 * Values that live in the screen's address: they survive a reload, come back with the back button and can be linked
 * to. Keep `parsers` the same record. With `clinicId` they are dropped when another clinic is chosen.
 *
 *     const [{ status, doctors }, setFilters] = useUrlState(taskFilterParsers, organizationId);
 *     setFilters({ status: null });
 */
export const useUrlState = <const Parsers extends UrlParsers>(parsers: Parsers, clinicId?: string | null) => {
  type Values = UrlValues<Parsers>;
  const { setParams } = useRouter();
  const { own } = useOwnParams(Object.keys(parsers), clinicId);
  const text = JSON.stringify(own);
  const values = useMemo(() => {
    const texts = JSON.parse(text);
    const read = ([key, { parse, defaultValue = null }]: [string, AnyParser]) => [
      key,
      key in texts ? (parse(texts[key]) ?? defaultValue) : defaultValue,
    ];
    return Object.fromEntries(Object.entries(parsers as unknown as Record<string, AnyParser>).map(read)) as Values;
  }, [text, parsers]);

  // Two changes in a row: the second starts from the first, though the address has not followed yet.
  const latest = useRef(values);
  useEffect(() => {
    latest.current = values;
  }, [values]);

  const setValues = useCallback(
    (change: Partial<Values> | ((current: Values) => Partial<Values>)) => {
      const changed = typeof change === 'function' ? change(latest.current) : change;
      latest.current = { ...latest.current, ...changed };
      setParams(
        Object.fromEntries(
          Object.entries(changed).map(([key, value]) => [key, textOf(parsers[key] as unknown as AnyParser, value)]),
        ),
      );
    },
    [parsers, setParams],
  );
  return [values, setValues] as const;
};
