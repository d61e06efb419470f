import { getAnalyticsClient } from '#/library/analytics/getAnalyticsClient';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { bundles } from './channels';

const logger = createLogger('otaCohort');

/** The device's own, which it returns to when it is no longer in a named one. */
const deviceCohort$ = persistedDevice$<string>('hotUpdaterDeviceNumericCohort', '');

/** As the updater remembers it. */
const simplify = (cohort: string) =>
  cohort
    .trim()
    .toLowerCase()
    .replace(/^0+(?=\d+$)/, '');

const isValidCohort = (cohort: string) => {
  const text = simplify(cohort);
  return /^\d+$/.test(text) ? Number(text) >= 1 && Number(text) <= 1000 : /^[a-z\d-]{1,64}$/.test(text);
};

/** Tells the updater to which part of the devices this one belongs, which decides on bundles that not all shall have. */
export const syncOtaCohort = async (): Promise<void> => {
  try {
    const current = bundles.cohort();
    // Stored before a named one takes its place in the updater, which remembers only that.
    if (!deviceCohort$.peek()) deviceCohort$.set(current);
    const client = await getAnalyticsClient();
    await client.reloadFeatureFlagsAsync();
    const flag = client.getFeatureFlag('ota_cohort');
    const named = typeof flag === 'string' && isValidCohort(flag) ? flag : null;
    const cohort = named ?? deviceCohort$.peek();
    if (!cohort || simplify(cohort) === current) return;
    bundles.setCohort(cohort);
    logger.log('OTA cohort updated', { cohort, source: named ? 'posthog' : 'device-numeric' });
  } catch (error) {
    logger.warn('Failed to sync OTA cohort from PostHog', error);
  }
};
