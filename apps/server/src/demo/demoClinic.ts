import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { makeCalendar } from './calendar.ts';
import { addCatalogue } from './catalogue.ts';
import { type Draft, makeDraft } from './draft.ts';
import { addForms } from './forms.ts';
import { addExpenses, addLabPayments, addPatientPayments, addPayout, addWalletMovements, addWallets } from './money.ts';
import { addPatients } from './patients.ts';
import { addSchedules, addTasks } from './planning.ts';
import { makeRandom } from './random.ts';
import { writeSharedRows } from './sharedRows.ts';
import { addVisits } from './visits.ts';

const CLINIC = stableId('demo-clinic', 'jasmine');
const SECOND_CLINIC = stableId('demo-clinic', 'light');

const TEAM = [
  { key: 'owner', first_name: 'رنا', last_name: 'الحلبي', gender: 'f', roles: ['owner', 'doctor'], signsIn: true },
  { key: 'doctor', first_name: 'سامر', last_name: 'عيد', gender: 'm', roles: ['doctor'], signsIn: true },
  { key: 'assistant', first_name: 'هدى', last_name: 'منصور', gender: 'f', roles: ['assistant'], signsIn: true },
  { key: 'second-doctor', first_name: 'فادي', last_name: 'خوري', gender: 'm', roles: ['doctor'], signsIn: false },
] as const;

const emailOf = (key: string) => `${key}@demo.quorvelane.test`;

/** Who can sign in, the owner first. */
export const demoEmails = TEAM.filter(({ signsIn }) => signsIn).map(({ key }) => emailOf(key));

const SIZE = { patients: 180, secondPatients: 12 };

type Member = { id: string; userId: string };

const addClinic = (draft: Draft, name: string, city: string) => {
  const { add, clinicId } = draft;
  add('organizations', {
    id: clinicId,
    name,
    city,
    country: 'SY',
    timezone: 'Asia/Damascus',
    locale: 'ar_SY',
    show_public_treatment_types: 0,
    simulation: 'demo',
  });
  add('organization_preferences', {
    organization_id: clinicId,
    hour_cycle: 'h12',
    numbering_system: 'follow_locale',
    currency_display_preference: 'standard',
    enabled_currencies: JSON.stringify(['USD', 'SYP_adjusted2026', 'EUR']),
    tooth_numbering_system: 'iso_3950',
    wallet_include_credits: 0,
    reminders_enabled: 1,
    reminders_lead_hours: 24,
  });
  const phone = '+963112345678';
  add('org_phone_numbers', { organization_id: clinicId, value: phone, verified_at: draft.calendar.at(-700, 600) });
};

const addMember = ({ add, clinicId }: Draft, userId: string, roles: readonly string[]): Member => ({
  id: add('user_organization_associations', {
    organization_id: clinicId,
    user_id: userId,
    roles: JSON.stringify(roles),
  }),
  userId,
});

/** A clinic that has worked for two years, up to this day and six weeks ahead. */
const draftClinic = (draft: Draft, members: readonly Member[]) => {
  const [owner, doctor, assistant, second] = members.map(({ id }) => id) as [string, string, string, string];
  const catalogue = addCatalogue(draft);
  addSchedules(draft, [owner, doctor, second]);
  const patients = addPatients(draft, catalogue, SIZE.patients);
  const treatments = addVisits(draft, catalogue, patients, [
    { memberId: owner, profitShare: 1, expenseShare: 0 },
    { memberId: doctor, profitShare: 0.4, expenseShare: 0.4 },
    { memberId: second, profitShare: 0.5, expenseShare: 0.5 },
  ]);
  const wallets = addWallets(draft, owner);
  addPatientPayments(draft, treatments, owner);
  addExpenses(draft, catalogue, owner);
  addLabPayments(draft, catalogue, treatments, owner);
  addPayout(draft, treatments, doctor, owner);
  addWalletMovements(draft, wallets, owner);
  addTasks(draft, [owner, doctor, assistant]);
  addForms(draft, patients);
};

/** The owner's other, small clinic. */
const draftSecondClinic = (draft: Draft, owner: Member) => {
  const catalogue = addCatalogue(draft);
  addSchedules(draft, [owner.id]);
  const patients = addPatients(draft, catalogue, SIZE.secondPatients);
  const doctor = { memberId: owner.id, profitShare: 1, expenseShare: 0 };
  addPatientPayments(draft, addVisits(draft, catalogue, patients, [doctor], -30), owner.id);
};

/** Fills an empty database with the demonstration clinic; its members sign in with the given password. */
export const seedDemoClinic = async (services: Services, { password }: { password: string }): Promise<void> => {
  const { store, rows, accounts } = services;
  const users: string[] = [];
  for (const { key, signsIn } of TEAM) {
    const email = emailOf(key);
    const known = accounts.findAccount({ email });
    const secret = signsIn ? { password } : {};
    const account = known ?? (await accounts.createAccount({ email, confirmed: true, ...secret }));
    if (known && signsIn && !(await accounts.hasPassword(known, password))) {
      await accounts.setPassword(known.id, password);
    }
    users.push(account.id);
  }
  if (rows.read('organizations', CLINIC)) return;

  const calendar = makeCalendar(new Date());
  const clinic = makeDraft(CLINIC, makeRandom(20_261_222), calendar);
  addClinic(clinic, 'عيادة الياسمين', 'دمشق');
  draftClinic(
    clinic,
    TEAM.map(({ roles }, index) => addMember(clinic, users[index] as string, roles)),
  );
  const second = makeDraft(SECOND_CLINIC, makeRandom(7), calendar);
  addClinic(second, 'عيادة النور', 'حلب');
  draftSecondClinic(second, addMember(second, users[0] as string, ['owner', 'doctor']));

  store.transaction(() => {
    writeSharedRows(services);
    for (const [index, { first_name, last_name, gender }] of TEAM.entries()) {
      const [profile] = rows.find('user_profiles', { user_id: users[index] });
      const [preferences] = rows.find('user_preferences', { user_id: users[index] });
      if (profile) rows.write('user_profiles', { ...profile, first_name, last_name, gender, title: 'dr' });
      if (preferences) rows.write('user_preferences', { ...preferences, onboarding_completed: 1 });
    }
    applyChanges(services, null, [...clinic.rows, ...second.rows]);
  });
};
