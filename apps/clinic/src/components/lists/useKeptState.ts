import { useEffect, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { ofSystem } from '#/library/data/ofSystem';

const keptBy = ofSystem(() => new Map<string, unknown>());

/**
 * State that survives while its page is unmounted, like a list's scroll position.
 *
 *     const [searchText, setSearchText] = useKeptState(`patient-treatments:${patientId}:search`, '');
 */
export const useKeptState = <Value>(key: string, initial: Value) => {
  const kept = keptBy(useSystem());
  const [value, setValue] = useState(() => (kept.has(key) ? (kept.get(key) as Value) : initial));
  useEffect(() => void kept.set(key, value), [kept, key, value]);
  return [value, setValue] as const;
};
