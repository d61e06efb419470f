import { pause } from '#/utils/pause';
import { ANALYTICS_CLOUD_HOST } from '../environment/buildSettings';
import { env$ } from '../environment/environment';
import { bindAnalyticsConsent, isAnalyticsOptedOut } from './analyticsChoice';
import { startConsent } from './consent';
import type { AnalyticsClient } from './createAnalyticsClient';

/** The client loads this much later than it is first needed, so that it doesn't delay the first screen. */
const FIRST_SCREEN_MS = 1000;

const create = async (): Promise<AnalyticsClient> => {
  startConsent();
  await pause(FIRST_SCREEN_MS);
  const { createAnalyticsClient } = await import('./createAnalyticsClient');
  const { postHogHost, postHogApiKey } = env$.peek();
  const client = createAnalyticsClient({
    host: postHogHost || ANALYTICS_CLOUD_HOST,
    projectKey: postHogApiKey,
    isOptedIn: !isAnalyticsOptedOut(),
  });
  bindAnalyticsConsent(client.optIn, client.optOut);
  return client;
};

let client: Promise<AnalyticsClient> | undefined;

/** The one analytics client, made at the first call. */
export const getAnalyticsClient = (): Promise<AnalyticsClient> => {
  client ??= create().catch((error) => {
    client = undefined;
    throw error;
  });
  return client;
};
