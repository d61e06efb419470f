import { useEffect } from 'react';
import { identity } from '#/device/identity';
import { getAnalyticsClient } from '#/library/analytics/getAnalyticsClient';
import { createLogger } from '#/library/logging/createLogger';
import { resolveChannel } from '../channel';
import { type ChannelSwitchResult, createWebOtaClient, DEFAULT_CHANNEL } from './webOtaClient';

const logger = createLogger('webOta');

const COHORT_FLAG = 'ota_cohort';
const COHORT = /^[a-z0-9-]{1,64}$/;

/** The page's one line to its service worker. */
export const webOta = createWebOtaClient();

export const serviceWorkerUrl = (channel?: string): string => webOta.scriptUrlFor(channel || DEFAULT_CHANNEL);

/** Not the rule of phones, where a cohort of digits ends at 1000. */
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

/** Ends with a new page when the other channel's worker has taken over. */
export const switchServiceWorkerChannel = async (channel?: string): Promise<ChannelSwitchResult> => {
  const result = await webOta.switchChannel(channel || DEFAULT_CHANNEL);
  if (result === 'switched') globalThis.document?.location.reload();
  if (result === 'failed') {
    logger.warn("The channel's worker could not prepare its bundle; staying on the current one");
  }
  return result;
};

export const requestOtaCheck = (force = false): void => webOta.check(force);

/** Whether the worker could ask; null when it gave no answer. */
export const checkForUpdatesNow = async (): Promise<boolean | null> => {
  const answer = await webOta.checkNow();
  return answer && answer.ok !== false;
};

/**
 * Lets the application open without a network. Signing out removes the worker: call this again after signing in. It asks
 * for the chosen channel's worker; that of another one would take its place.
 */
export const registerServiceWorker = async (): Promise<void> => {
  const askedAt = Date.now();
  const workers = globalThis.navigator?.serviceWorker;
  // What is being developed is no build that could be kept.
  if (!workers || __DEV__) return;
  try {
    const { active } = await workers.register(serviceWorkerUrl(resolveChannel()));
    // A worker that was stopped by a sign-out is started again, not installed anew.
    active?.postMessage({ askedAt });
    await workers.ready;
    // It keeps the files of every build that a page has open. A sign-out made it forget them.
    webOta.appReady(identity.bundle);
  } catch (error) {
    logger.warn('The application will not open without a network', error);
  }
};

/** What a page does for the worker when it is opened. */
export const useReportWebOtaBoot = () => {
  useEffect(() => {
    // Whoever forbade the work without a network did so until now.
    void registerServiceWorker().then(webOta.enable);
  }, []);
};
