/*
 * Runs the map load reducer inside React: a failed style and an expired timer become events, and
 * the caller dispatches the map's own. A failure is tracked once per attempt.
 */
import { useEffect, useReducer, useRef } from 'react';
import { useTracking } from '#/library/tracking/useTracking';
import { INITIAL_MAP_LOAD_STATE, mapLoadReducer } from './mapLoadState';

export const MAP_LOAD_TIMEOUT_MS = 10_000;

/** Follows a map that is being loaded, and reports each attempt that failed. */
export const useMapLoadState = ({ styleFailed }: { styleFailed: boolean }) => {
  const { trackEvent } = useTracking();
  const [state, dispatch] = useReducer(mapLoadReducer, INITIAL_MAP_LOAD_STATE);
  const { status, attempt, reason } = state;

  useEffect(() => {
    if (styleFailed) dispatch('style-failed');
  }, [styleFailed]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt has its own time
  useEffect(() => {
    if (status !== 'loading') return;
    // A retry during loading leaves the status as it is, but its new attempt number starts the
    // time afresh.
    const timer = setTimeout(() => dispatch('timeout'), MAP_LOAD_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [status, attempt]);

  // Attempts count from 1, so 0 matches none. If 'style-failed' follows a timeout, the reason
  // changes but the attempt isn't reported again.
  const reported = useRef(0);
  useEffect(() => {
    if (status !== 'failed' || reported.current === attempt) return;
    reported.current = attempt;
    trackEvent('onboarding:map_load_failed', { reason, attempt });
  }, [status, attempt, reason, trackEvent]);

  return { state, dispatch };
};
