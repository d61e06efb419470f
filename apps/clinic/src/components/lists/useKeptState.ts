import { useEffect, useState } from 'react';
import { useSystem } from '../../library/data/liveQueries';
import { ofSystem } from '../../library/data/ofSystem';

const keptBy = ofSystem(() => new Map<string, unknown>());

/**
 * State that is found again when its page comes back, as a list's place is, but by nobody else.
 *
 *     const [searchText, setSearchText] = useKeptState(`patient-treatments:${patientId}:search`, '');
 */
export const useKeptState = <Value>(key: string, initial: Value) => {
  const kept = keptBy(useSystem());
  const [value, setValue] = useState(() => (kept.has(key) ? (kept.get(key) as Value) : initial));
  useEffect(() => void kept.set(key, value), [kept, key, value]);
  return [value, setValue] as const;
};
