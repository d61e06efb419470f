import { DAY_MS } from '@quorvelane/domain/durations';
import { rest } from '../jobs/inSteps.ts';
import { perStore } from '../store/perStore.ts';
import type { Amount } from './readContent.ts';

/** Clinics have random ids, so the first ones are a fair sample; of each only so many treatments: none decides alone. */
const SAMPLED = 20_000;
const SAMPLED_OF_CLINIC = 5000;
const PATIENTS_AT_ONCE = 100;
const AMOUNTS_AT_ONCE = 400;
const FEWEST = 2000;
const SHARE = 0.999;
const KNOWN_FOR_MS = DAY_MS;

/** In each currency the price below which 999 of 1,000 treatments on the platform lie, looked up once a day. */
export const commonAmountsOf = perStore(({ sqlite }) => {
  const clinicAfter = sqlite
    .prepare<[string], string>('select id from organizations where id > ? order by id limit 1')
    .pluck();
  const patientsBefore = sqlite
    .prepare<[string, string, number], string>(
      'select id from patient_profiles where organization_id = ? and id < ? order by id desc limit ?',
    )
    .pluck();
  const amountsOf = sqlite.prepare<[string, number], Amount>(`
    select amount, currency from json_each(?) cross join treatments on patient_profile_id = value
    where amount > 0 limit ?
  `);

  /** The newest patients first: they pay today's prices. */
  async function* sampleClinic(clinic: string, signal: AbortSignal): AsyncGenerator<Amount[], void, void> {
    let patients = ['~'];
    let count = 0;
    do {
      patients = patientsBefore.all(clinic, patients.at(-1) ?? '', PATIENTS_AT_ONCE);
      const amounts = amountsOf.all(JSON.stringify(patients), AMOUNTS_AT_ONCE);
      count += amounts.length;
      yield amounts;
      await rest(signal);
    } while (patients.length === PATIENTS_AT_ONCE && count < SAMPLED_OF_CLINIC);
  }

  let limits = new Map<string, number>();
  let readAt = Number.NEGATIVE_INFINITY;
  return {
    read: async (now: Date, signal: AbortSignal): Promise<ReadonlyMap<string, number>> => {
      if (now.getTime() - readAt < KNOWN_FOR_MS) return limits;
      const amounts = new Map<string, number[]>();
      let count = 0;
      for (let clinic = clinicAfter.get(''); clinic && count < SAMPLED; clinic = clinicAfter.get(clinic)) {
        for await (const page of sampleClinic(clinic, signal)) {
          count += page.length;
          for (const { amount, currency } of page) {
            const known = amounts.get(currency);
            if (known) known.push(amount);
            else amounts.set(currency, [amount]);
          }
        }
      }
      limits = new Map(
        [...amounts].flatMap(([currency, list]) => {
          const limit = list.sort((a, b) => a - b)[Math.floor(list.length * SHARE)];
          return list.length < FEWEST || limit === undefined ? [] : [[currency, limit]];
        }),
      );
      readAt = now.getTime();
      return limits;
    },
  };
});
