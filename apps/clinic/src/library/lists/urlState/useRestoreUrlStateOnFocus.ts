import { useEffect, useRef, useState } from 'react';
import { createRestoreController, type RestoreRules } from './createRestoreController';
import type { UrlParser, UrlParsers } from './UrlParser';
import { useOwnParams } from './useOwnParams';

type Options = RestoreRules & {
  /** By their keys in the address, as `useUrlState` takes them. */
  parsers: UrlParsers;
  /** The clinic whose ids the filters hold. */
  clinicId?: string | null;
};

/** Text that no longer parses is taken out of the address. */
const checked = (parser: UrlParser<unknown> | undefined, text: string) => {
  const value = parser?.parse(text) ?? null;
  return value === null ? undefined : parser?.serialize(value);
};

/** Gives a list its last filters back when somebody returns to it without any in the address. */
export const useRestoreUrlStateOnFocus = ({ parsers, clinicId, ...rules }: Options) => {
  const urlKeys = Object.keys(parsers);
  const { params, setParams, isFocused, isOutdated } = useOwnParams(urlKeys, clinicId);
  const [controller] = useState(() => createRestoreController({ ...rules, urlKeys }));
  const before = useRef({ text: '', keys: [] as string[], storageKey: '', isFocused: false });

  useEffect(() => {
    if (isOutdated) return;
    controller.setOptions({ ...rules, urlKeys });
    const { storageKey } = rules;
    const text = JSON.stringify(params);
    const hasChanged = text !== before.current.text;
    // Read from the text, not from `params`: there the router keeps the names of what was taken out of the address.
    const keys = hasChanged ? Object.keys(JSON.parse(text)) : before.current.keys;
    const isVisit = isFocused && (!before.current.isFocused || storageKey !== before.current.storageKey);
    before.current = { text, keys, storageKey, isFocused };

    if (isVisit) controller.onVisit(keys);
    const patch = isFocused && (hasChanged || isVisit) ? controller.onParams(params) : null;
    if (!patch) return;
    const read = parsers as unknown as Record<string, UrlParser<unknown>>;
    setParams(Object.fromEntries(Object.entries(patch).map(([key, saved]) => [key, checked(read[key], saved)])));
  });
};
