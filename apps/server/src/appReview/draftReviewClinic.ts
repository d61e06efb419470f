import { roundToCents } from '@quorvelane/domain/currencies';
import { makeCalendar, offsetsIn } from '../sampleClinics/calendar.ts';
import { makeDraft } from '../sampleClinics/draft.ts';
import { draftClinic } from '../sampleClinics/draftClinic.ts';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import { MARKETS, PERSONAS, type PlannedClinic, planOf } from './reviewPlan.ts';

export type ReviewStory = { seed: string; anchorDate: string };

/**
 * All rows of a clinic, made while they are read. Seed and date decide everything but the ids: each slot of a set holds
 * the same, and whoever starts again gets the same rows.
 */
export function* draftReviewClinic(
  { seed, anchorDate }: ReviewStory,
  { id, ...clinic }: Pick<PlannedClinic, 'key' | 'market'> & { id: string },
  /** By persona. */
  userIds: Readonly<Record<string, string>>,
): Generator<RowChange, void, void> {
  const { country, unitsPerDollar } = MARKETS[clinic.market];
  const { plan, days } = planOf(clinic);
  const offsetOn = offsetsIn(country.timezone);
  // Before the day's first visit, and never later than now. Clocks may be changed at midnight itself.
  const now = new Date(Date.parse(`${anchorDate}T01:00:00Z`) - offsetOn(anchorDate));
  const { draft, takeRows } = makeDraft(
    {
      clinicId: id,
      firstDay: -days,
      calendar: makeCalendar(now, offsetOn),
      country,
      currencies: [country.currency],
      convert: (amount, from, to) => (from === to ? amount : roundToCents(amount * unitsPerDollar)),
    },
    Number.parseInt(stableId('app-review', seed, clinic.key).slice(0, 8), 16),
  );
  const team = PERSONAS.filter(({ worksIn }) => worksIn.includes(clinic.key));
  const members = team.map(({ key, roles }) => ({ userId: userIds[key] ?? key, roles }));
  for (const _ of draftClinic(draft, plan, members)) yield* takeRows();
  yield* takeRows();
}
