import { observable } from '@legendapp/state';
import { persistedDevice$ } from '../storage/persisted';
import { CONSENT_ENABLED, consentGate$, recordAnalyticsChoice } from './consent';

/** The opt-out where people aren't asked for consent first; see `CONSENT_ENABLED`. */
export const analyticsOptOut$ = persistedDevice$('analyticsOptOut', false);

export const analyticsBlocked$ = observable<boolean>(() => analyticsOptOut$.get() || consentGate$.get() !== 'allowed');

export const isAnalyticsOptedOut = (): boolean => analyticsBlocked$.peek();

export const setAnalyticsOptOut = (optOut: boolean): void => {
  if (!CONSENT_ENABLED) {
    analyticsOptOut$.set(optOut);
    return;
  }
  if (!optOut) analyticsOptOut$.set(false);
  void recordAnalyticsChoice(!optOut);
};

/** Opts the client in or out whenever the user's choice changes; returns the unsubscriber. */
export const bindAnalyticsConsent = (optIn: () => unknown, optOut: () => unknown): (() => void) => {
  const follow = async (isBlocked: boolean) => {
    try {
      await (isBlocked ? optOut() : optIn());
    } catch {
      // No caller awaits this: the error would be an unhandled rejection.
    }
  };
  if (isAnalyticsOptedOut()) void follow(true);
  return analyticsBlocked$.onChange(({ value }) => void follow(value));
};
