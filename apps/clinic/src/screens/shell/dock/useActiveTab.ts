import { useSegments } from 'expo-router';
import { useState } from 'react';

export const tabFromSegments = (segments: readonly string[]) => {
  const tabs = segments.indexOf('(tabs)');
  return tabs < 0 ? null : (segments[tabs + 1] ?? null);
};

/** The shown tab, or the last one while a screen outside the tabs covers it; null before there was any. */
export const useActiveTab = () => {
  const current = tabFromSegments(useSegments());
  const [last, setLast] = useState(current);
  if (current && current !== last) setLast(current);
  return current ?? last;
};
