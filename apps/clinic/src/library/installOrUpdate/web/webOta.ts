import { useEffect } from 'react';
import { identity } from '#/device/identity';
import { getAnalyticsClient } from '#/library/analytics/getAnalyticsClient';
import { createLogger } from '#/library/logging/createLogger';
import { resolveChannel } from '../channel';
import { type ChannelSwitchResult, createWebOtaClient, DEFAULT_CHANNEL } from './webOtaClient';

const logger = createLogger('webOta');

const COHORT_FLAG = 'ota_cohort';
const COHORT = /^[a-z0-9-]{1,64}$/;

/** The page's only client of its service worker. */
export const webOta = createWebOtaClient();

export const serviceWorkerUrl = (channel?: string): string => webOta.scriptUrlFor(channel || DEFAULT_CHANNEL);

/** The cohort that the feature flag names. Unlike on phones, a numeric one may exceed 1000. */
const namedCohort = async (): Promise<string | null> => {
  try {
    const flag: unknown = (await getAnalyticsClient()).getFeatureFlag(COHORT_FLAG);
    const cohort = typeof flag === 'string' ? flag.trim().toLowerCase() : '';
    return COHORT.test(cohort) ? cohort : null;
  } catch (error) {
    logger.warn('Could not read the OTA cohort flag', error);
    return null;
  }
};

export const sendOtaConfig = async (): Promise<void> => webOta.setCohort(await namedCohort());

export const isSwitchingChannel = (): boolean => webOta.switchingChannel;

/** Switches to another channel's worker, and reloads the page once that has taken over. */
export const switchServiceWorkerChannel = async (channel?: string): Promise<ChannelSwitchResult> => {
  const result = await webOta.switchChannel(channel || DEFAULT_CHANNEL);
  if (result === 'switched') globalThis.document?.location.reload();
  if (result === 'failed') {
    logger.warn("The channel's worker could not prepare its bundle; staying on the current one");
  }
  return result;
};

export const requestOtaCheck = (force = false): void => webOta.check(force);

/** Resolves to whether the worker could reach the server; null when the worker didn't answer. */
export const checkForUpdatesNow = async (): Promise<boolean | null> => {
  const answer = await webOta.checkNow();
  return answer && answer.ok !== false;
};

/**
 * Lets the application open without a network. Signing out removes the worker: call this again after signing in. It
 * asks for the chosen channel's worker; that of another one would take its place.
 */
export const registerServiceWorker = async (): Promise<void> => {
  const askedAt = Date.now();
  const workers = globalThis.navigator?.serviceWorker;
  // The development server has no finished build to store.
  if (!workers || __DEV__) return;
  try {
    const { active } = await workers.register(serviceWorkerUrl(resolveChannel()));
    // A worker that was stopped by a sign-out is started again, not installed anew.
    active?.postMessage({ askedAt });
    await workers.ready;
    // The worker keeps the files of all builds that open pages use. A sign-out made it forget which these are.
    webOta.appReady(identity.bundle);
  } catch (error) {
    logger.warn('The application will not open without a network', error);
  }
};

/**
 * Has the service worker of this device look for a newer build when the page opens. A new device has none yet: there,
 * the clinic's first data comes before all files of the build.
 */
export const useReportWebOtaBoot = () => {
  useEffect(() => {
    const greet = async () => {
      if (!(await globalThis.navigator?.serviceWorker?.getRegistration())) return;
      await registerServiceWorker();
      // Work without a network may have been forbidden until the last sign-out; now it is allowed again.
      await webOta.enable();
    };
    void greet();
  }, []);
};
