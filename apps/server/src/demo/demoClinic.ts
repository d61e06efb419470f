import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { makeCalendar } from './calendar.ts';
import { addCatalogue } from './catalogue.ts';
import { addClinic, addMember, type Member } from './clinic.ts';
import { type Draft, makeDraft } from './draft.ts';
import { addForms } from './forms.ts';
import { addExpenses, addLabPayments, addPatientPayments, addPayout, addWalletMovements, addWallets } from './money.ts';
import { addPatients } from './patients.ts';
import { addSchedules, addTasks } from './planning.ts';
import { makeRandom } from './random.ts';
import { writeSharedRows } from './sharedRows.ts';
import { introduce, openAccounts, TEAM } from './team.ts';
import { addVisits } from './visits.ts';

export const DEMO_CLINIC = stableId('demo-clinic', 'jasmine');
const SECOND_CLINIC = stableId('demo-clinic', 'light');

const SIZE = { patients: 180, secondPatients: 12 };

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
  addPatientPayments(draft, addVisits(draft, catalogue, patients, [doctor], { firstDay: -30 }), owner.id);
};

/** Fills an empty database with the demonstration clinic; its members sign in with the given password. */
export const seedDemoClinic = async (services: Services, { password }: { password: string }): Promise<void> => {
  const { store, rows } = services;
  const users = await openAccounts(services, TEAM, password);
  if (rows.read('organizations', DEMO_CLINIC)) return;

  const calendar = makeCalendar(new Date());
  const clinic = makeDraft(DEMO_CLINIC, makeRandom(20_261_222), calendar);
  addClinic(clinic, { name: 'عيادة الياسمين', city: 'دمشق' });
  draftClinic(
    clinic,
    TEAM.map(({ roles }, index) => addMember(clinic, users[index] as string, roles)),
  );
  const second = makeDraft(SECOND_CLINIC, makeRandom(7), calendar);
  addClinic(second, { name: 'عيادة النور', city: 'حلب' });
  draftSecondClinic(second, addMember(second, users[0] as string, ['owner', 'doctor']));

  store.transaction(() => {
    writeSharedRows(services);
    introduce(services, TEAM, users);
    applyChanges(services, null, [...clinic.rows, ...second.rows]);
  });
};
