import { useEffect, useState } from 'react';

/** For the life of the process. */
const kept = new Map<string, unknown>();

/**
 * State that is found again when its page comes back, as a list's place is.
 *
 *     const [searchText, setSearchText] = useKeptState(`patient-treatments:${patientId}:search`, '');
 */
export const useKeptState = <Value>(key: string, initial: Value) => {
  const [value, setValue] = useState(() => (kept.has(key) ? (kept.get(key) as Value) : initial));
  useEffect(() => void kept.set(key, value), [key, value]);
  return [value, setValue] as const;
};
