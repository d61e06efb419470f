import { setImmediate } from 'node:timers/promises';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import type { AppReviewMarket, AppReviewPreview } from '@quorvelane/superadmin-db/appReview';
import { draftReviewClinic, type ReviewStory } from './draftReviewClinic.ts';
import { clinicsFor, MARKETS, membershipsOf, PERSONAS } from './reviewPlan.ts';

/** After so long, others are served. */
const STEP_MS = 10;

const draftPreview = async (markets: readonly AppReviewMarket[], story: ReviewStory): Promise<AppReviewPreview> => {
  const clinics = clinicsFor(markets);
  const organizations: AppReviewPreview['organizations'] = [];
  const totals = { patients: 0, appointments: 0 };
  for (const { key, name, city, market, currency } of clinics) {
    let patientCount = 0;
    let end = performance.now() + STEP_MS;
    for (const { table } of draftReviewClinic(story, { id: key, key, market }, {})) {
      if (table === 'patient_profiles') patientCount += 1;
      if (table === 'patient_appointments') totals.appointments += 1;
      if (performance.now() < end) continue;
      await setImmediate();
      end = performance.now() + STEP_MS;
    }
    totals.patients += patientCount;
    const { intlLocale: locale, timezone } = MARKETS[market].country;
    organizations.push({ key, name, city, market, patientCount, locale, currency, timezone });
  }
  const personas = PERSONAS.map((persona) => ({
    key: persona.key,
    name: `${persona.first_name} ${persona.last_name}`,
    memberships: membershipsOf(persona, clinics),
  }));
  return { ...story, totals, organizations, personas };
};

const inTurn = makeMutex();

/**
 * What a slot will hold. The figures are exact: its clinics are made up as for a set, only that nothing is written. One
 * after the other: the steps of twenty previews would add up for everybody who is served in between.
 */
export const previewSet: typeof draftPreview = (...args) => inTurn(() => draftPreview(...args));
