import { observable } from '@legendapp/state';
import { persistedDevice$ } from '../storage/persisted';
import { CONSENT_ENABLED, consentGate$, recordAnalyticsChoice } from './consent';

/** The switch of those who are not asked first. */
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

/** Keeps a client in step with what is allowed; returns the means to stop. */
export const bindAnalyticsConsent = (optIn: () => unknown, optOut: () => unknown): (() => void) => {
  const follow = async (isBlocked: boolean) => {
    try {
      await (isBlocked ? optOut() : optIn());
    } catch {
      // Nobody waits for it.
    }
  };
  if (isAnalyticsOptedOut()) void follow(true);
  return analyticsBlocked$.onChange(({ value }) => void follow(value));
};
