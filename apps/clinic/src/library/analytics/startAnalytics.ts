import { reportErrorsTo } from '../logging/createLogger';
import { authenticatedAppReady$ } from '../startup/authenticatedAppReady';
import { isAnalyticsOptedOut } from './analyticsChoice';
import { startConsent } from './consent';
import { getAnalyticsClient } from './getAnalyticsClient';

const optInTracking = async () => (await getAnalyticsClient()).optIn();

/** Has errors reported where the user allows it. The analytics client is created at its first use. */
export const startAnalytics = () => {
  startConsent();
  reportErrorsTo(async (error, about) => {
    if (!isAnalyticsOptedOut()) (await getAnalyticsClient()).captureException(error, about);
  });
  authenticatedAppReady$.onChange(({ value }) => {
    if (value && !isAnalyticsOptedOut()) optInTracking().catch(() => {});
  });
};
