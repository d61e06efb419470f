import { useCallback, useEffect, useRef } from 'react';
import { useTracking } from '#/library/tracking/useTracking';

export const SEARCH_SETTLE_MS = 800;

/** All that is told of a search: never the text, which is often a patient's name. */
export const searchQueryShape = (text: string) => {
  const trimmed = text.trim();
  return { queryLength: trimmed.length, hasDigits: /[0-9]/.test(trimmed) };
};

/** Reports a search once its text has settled, and which of its results was opened. */
export const useListSearchTracking = (list: string | null | undefined, searchText: string | null | undefined) => {
  const { trackEvent } = useTracking();
  const text = (searchText ?? '').trim();
  const pending = useRef<(() => void) | null>(null);
  const latest = useRef(text);

  useEffect(() => {
    latest.current = text;
    if (!list || !text) return;
    const report = () => {
      clearTimeout(timer);
      pending.current = null;
      trackEvent('list:searched', { list, ...searchQueryShape(text) });
    };
    const timer = setTimeout(report, SEARCH_SETTLE_MS);
    pending.current = report;
    return () => {
      clearTimeout(timer);
      pending.current = null;
    };
  }, [list, text, trackEvent]);

  // The same function for every text: each row gets it, and would otherwise render again with each letter.
  const trackResultOpened = useCallback(
    (position: number) => {
      if (!list || !latest.current) return;
      pending.current?.();
      trackEvent('list:search_result_opened', { list, position });
    },
    [list, trackEvent],
  );
  return { trackResultOpened };
};
