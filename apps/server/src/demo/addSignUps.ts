/*
 * Adds the made-up sign-ups of the content list, some with a clinic and patients, and has them
 * scored at once. Accounts, dates and clinics are written in one transaction behind a flag; the
 * scoring reads them afterwards. All times are counted back from now, so the accounts look recent
 * whenever the demo first starts.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Services } from '../services.ts';
import { scoreDue } from '../signUps/scoreAccounts.ts';
import { signUpsOf } from '../signUps/signUps.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { type DemoSignUp, SIGN_UPS } from './content/signUps.ts';
import { smallClinic } from './smallClinic.ts';

/** Gives operators made-up accounts to find. They come to the queue by the same scores as everybody. */
export const addSignUps = async (services: Services, now: Date): Promise<void> => {
  const { accounts, rows, store } = services;
  const setTimes = store.sqlite.prepare('update accounts set created_at = @at, updated_at = @at where id = @id');
  const setSignUpTime = store.sqlite.prepare('update sign_ups set created_at = @at where account_id = @id');

  // Times build on each other: the clinic opens some seconds after the sign-up, and the patients
  // follow at equal distances. With 40 seconds per patient, the third is created 120 seconds after
  // the opening.
  const addClinic = (userId: string, signedUpAt: number, clinic: NonNullable<DemoSignUp['clinic']>): RowChange[] => {
    const id = stableId('demo-sign-up', userId);
    const openedAt = signedUpAt + clinic.seconds * 1000;
    const at = new Date(openedAt).toISOString();
    clinicOpeningsOf(store).add({ organization_id: id, onboarded_by: userId, created_by: userId, opened_at: at });
    const patients = clinic.patients.map((name, index): RowChange<'patient_profiles'> => {
      // The first word is the first name and the rest the last name; a single word leaves the last
      // name null.
      const [first_name, ...others] = name.split(' ');
      const created_at = new Date(openedAt + (index + 1) * clinic.secondsPerPatient * 1000).toISOString();
      const times = { created_at, updated_at: created_at };
      const row = { organization_id: id, first_name, last_name: others.join(' ') || null, ...times };
      return { table: 'patient_profiles', id: stableId(id, String(index)), row };
    });
    return [...smallClinic({ ...clinic, id, at, team: [[userId, ['doctor', 'owner']]] }), ...(patients as RowChange[])];
  };

  const add = ({ email, phone, address, browser, minutesAgo, name, clinic }: DemoSignUp): void => {
    const { id } = accounts.addAccount({ email, phone, confirmed: true }, { address, browser });
    const signedUpAt = now.getTime() - minutesAgo * MINUTE_MS;
    const at = new Date(signedUpAt).toISOString();
    // The account and its sign-up row must both move to the same past time before the scoring
    // looks at them.
    setTimes.run({ id, at });
    setSignUpTime.run({ id, at });
    signUpsOf(store).setDue(id, now);
    const [profile] = rows.find('user_profiles', { user_id: id });
    if (profile && name) rows.write('user_profiles', { ...profile, first_name: name[0], last_name: name[1] });
    if (clinic) applyChanges(services, null, addClinic(id, signedUpAt, clinic));
  };

  // True only for the run that sets the flag, so later starts skip the scoring too.
  const isFirst = store.transaction(() => {
    if (!store.replace('demo_sign_ups', 'added')) return false;
    for (const signUp of SIGN_UPS) add(signUp);
    return true;
  });
  // Awaited after the transaction, whose callback is synchronous. Nothing aborts this signal.
  if (isFirst) await scoreDue(services, now, new AbortController().signal);
};
