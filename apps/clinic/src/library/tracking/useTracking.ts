import { createContext, useContext, useMemo } from 'react';

export type TrackEvent = (name: string, properties?: Readonly<Record<string, unknown>>) => void;

/** Without an analytics client around it, a screen's events go nowhere. */
const TrackingContext = createContext<TrackEvent>(() => {});
export const TrackEventProvider = TrackingContext.Provider;

/** Tells what people use: an area and an action, as in "list:searched", and never what they typed. */
export const useTracking = () => {
  const trackEvent = useContext(TrackingContext);
  return useMemo(() => ({ trackEvent }), [trackEvent]);
};
