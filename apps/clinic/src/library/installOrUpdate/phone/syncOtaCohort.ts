import { getAnalyticsClient } from '#/library/analytics/getAnalyticsClient';
import { createLogger } from '#/library/logging/createLogger';
import { persistedDevice$ } from '#/library/storage/persisted';
import { bundles } from './channels';

const logger = createLogger('otaCohort');

/** The device's numeric cohort, to which it returns when it is no longer in a named one. */
const deviceCohort$ = persistedDevice$<string>('hotUpdaterDeviceNumericCohort', '');

/** Writes a cohort as the updater remembers it. */
const simplify = (cohort: string) =>
  cohort
    .trim()
    .toLowerCase()
    .replace(/^0+(?=\d+$)/, '');

const isValidCohort = (cohort: string) => {
  const text = simplify(cohort);
  return /^\d+$/.test(text) ? Number(text) >= 1 && Number(text) <= 1000 : /^[a-z\d-]{1,64}$/.test(text);
};

/** Tells the updater this device's cohort, by which bundles are released to a part of all devices. */
export const syncOtaCohort = async (): Promise<void> => {
  try {
    const current = bundles.cohort();
    // The updater remembers only one cohort: a named one would replace the device's own.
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
