import { createContext, useContext, useMemo } from 'react';

export type TrackEvent = (name: string, properties?: Readonly<Record<string, unknown>>) => void;

/** Outside a `TrackingProvider`, events are dropped. */
const TrackingContext = createContext<TrackEvent>(() => {});
export const TrackEventProvider = TrackingContext.Provider;

/** Reports usage events, named by an area and an action, as in "list:searched". They never hold what was typed. */
export const useTracking = () => {
  const trackEvent = useContext(TrackingContext);
  return useMemo(() => ({ trackEvent }), [trackEvent]);
};
