import { foldText } from '@quorvelane/domain/arabic';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { rest } from '../jobs/inSteps.ts';
import type { Services } from '../services.ts';
import type { Store } from '../store/store.ts';
import { isNonsense } from './isNonsense.ts';
import { type Amount, sampleOf } from './sampleOf.ts';

/** So few that reading them holds up nobody. */
const SAMPLED_PATIENTS = 150;
const SAMPLED_AMOUNTS = 200;
const SAMPLED_APPOINTMENTS = 200;
const SAMPLED_FILES = 300;
/** Enough to know that it is a large clinic. */
const MOST_COUNTED = 5000;
const FEWEST_AT_ONCE = 5;
const REVEALED = 10;
/** Names are cut: somebody could store whole books in them. */
const LONGEST_NAME = 100;

type Patient = Pick<
  StoredRow<'patient_profiles'>,
  'id' | 'first_name' | 'last_name' | 'date_of_birth' | 'created_at' | 'updated_at'
> & { isImported: 0 | 1 };

/** What a clinic has entered, counted in a sample. Nothing of it names a patient. */
export type Content = {
  /** At most 5,000. */
  patients: number;
  sampled: number;
  unreal: number;
  /** Entered one by one, not taken over from a phone or a table. */
  typed: number;
  /** Typed ones that have the name of another. */
  repeated: number;
  impossibleBirths: number;
  perMinute: number;
  links: number;
  amounts: Amount[];
  appointmentDays: string[];
  storedBytes: number;
};

const nameOf = ({ first_name, last_name }: Pick<Patient, 'first_name' | 'last_name'>) =>
  [first_name, last_name].filter(Boolean).join(' ');

const EARLIEST_BIRTH = '1900';
const LINK = /https?:|www\.|\b[\w-]+\.(com|net|org|info|xyz|top|shop|site|online|click|me|ru)\b/i;

export const countLinks = (texts: readonly (string | null | undefined)[]): number =>
  texts.filter((text) => text && LINK.test(text)).length;

/** The most that came within a minute, whenever it began. */
const busiestMinute = (texts: readonly (string | null)[]): number => {
  const times = texts.map((text) => Date.parse(text ?? '')).sort((a, b) => a - b);
  let most = 0;
  let first = 0;
  for (const [index, time] of times.entries()) {
    while (time - (times[first] ?? time) >= MINUTE_MS) first++;
    most = Math.max(most, index - first + 1);
  }
  return most;
};

const judgePatients = (sample: readonly Patient[], patients: number) => {
  const typed = sample.filter(({ isImported }) => !isImported);
  const names = typed.map((patient) => foldText(nameOf(patient)).replace(/[^\p{L}]+/gu, ''));
  const perMinute = Math.min(
    busiestMinute(typed.map(({ created_at }) => created_at)),
    // What was entered without a network by a device whose clock is wrong counts as created when it arrived.
    busiestMinute(typed.map(({ updated_at }) => updated_at)),
  );
  const isWhole = sample.length === patients;
  return {
    patients,
    sampled: sample.length,
    unreal: sample.filter((patient) => isNonsense(nameOf(patient))).length,
    typed: typed.length,
    repeated: names.length - new Set(names).size,
    impossibleBirths: typed.filter(
      ({ date_of_birth: born, created_at }) => born && (born < EARLIEST_BIRTH || born > (created_at ?? '')),
    ).length,
    // Two in a sample of thousands are a coincidence.
    perMinute: isWhole || perMinute < FEWEST_AT_ONCE ? perMinute : Math.round((perMinute * patients) / sample.length),
    links: countLinks(typed.map(nameOf)),
  };
};

const selectSample = (store: Store, organizationId: string, limit: number): Patient[] =>
  store.sqlite
    .prepare<[string], Patient>(`
      select patient_profiles.id, substr(first_name, 1, ${LONGEST_NAME}) as first_name,
        substr(last_name, 1, ${LONGEST_NAME}) as last_name, date_of_birth, created_at, updated_at, exists (
        select 1 from patient_profile_label_associations
        join patient_profile_labels on patient_profile_labels.id = patient_profile_label_id
        where patient_profile_id = patient_profiles.id and created_by_system_for_purpose = 'contact_import'
      ) as isImported
      from json_each(?) as sampled cross join patient_profiles on patient_profiles.id = sampled.value
    `)
    .all(JSON.stringify(sampleOf(store).patients(organizationId, limit)));

/** Reads little at a time, however large the clinic is. */
export const readContent = async (
  { store }: Pick<Services, 'store'>,
  organizationId: string,
  signal: AbortSignal,
): Promise<Content> => {
  const { sqlite } = store;
  const sample = selectSample(store, organizationId, SAMPLED_PATIENTS);
  const ids = sample.map(({ id }) => id);
  await rest(signal);
  const patients = sqlite
    .prepare<[string, number], number>(
      'select count(*) from (select 1 from patient_profiles where organization_id = ? limit ?)',
    )
    .pluck()
    .get(organizationId, MOST_COUNTED);
  const judged = judgePatients(sample, patients ?? 0);
  await rest(signal);
  const amounts = sampleOf(store).amounts(ids, SAMPLED_AMOUNTS);
  await rest(signal);
  const appointmentDays = sqlite
    .prepare<[string, number], string>(`
      select distinct substr(starts_at, 1, 10) from (
        select starts_at from json_each(?) cross join patient_appointments on patient_profile_id = value
        where starts_at is not null limit ?
      )
    `)
    .pluck()
    .all(JSON.stringify(ids), SAMPLED_APPOINTMENTS);
  await rest(signal);
  const storedBytes = sqlite
    .prepare<[string, number], number>(
      'select total(size_bytes) from (select size_bytes from files where organization_id = ? limit ?)',
    )
    .pluck()
    .get(organizationId, SAMPLED_FILES);
  await rest(signal);
  return { ...judged, amounts, appointmentDays, storedBytes: storedBytes ?? 0 };
};

/** Some of the names that were judged, for an operator who asked to see them. */
export const readPatientNames = (store: Store, clinics: readonly string[]): string[] =>
  clinics
    .flatMap((id) => selectSample(store, id, REVEALED))
    .slice(0, REVEALED)
    .map(nameOf)
    .filter(Boolean);
