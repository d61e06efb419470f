import { perStore } from '../store/perStore.ts';

export type Amount = { amount: number; currency: string };

/** What a clinic has entered, as far as a fair sample tells: all of it would take too long. */
export const sampleOf = perStore(({ sqlite }) => {
  // Sorted by the random end of the ids, which is a fair choice: they begin with their time.
  const selectPatients = sqlite
    .prepare<[string, number], string>(
      'select id from patient_profiles where organization_id = ? order by substr(id, -8) limit ?',
    )
    .pluck();
  const selectAmounts = sqlite.prepare<[string, number], Amount>(`
    select amount, currency from json_each(?) cross join treatments on patient_profile_id = value
    where amount > 0 limit ?
  `);
  return {
    patients: (organizationId: string, limit: number) => selectPatients.all(organizationId, limit),
    /** Prices of these patients' treatments. */
    amounts: (patientIds: readonly string[], limit: number) => selectAmounts.all(JSON.stringify(patientIds), limit),
  };
});
