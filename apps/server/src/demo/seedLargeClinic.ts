import type { Services } from '../services.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { makeCalendar } from './calendar.ts';
import { addCatalogue } from './catalogue.ts';
import { addClinic, addMember } from './clinic.ts';
import { FAMILIES, MEN, WOMEN } from './content/names.ts';
import { DEMO_CLINIC } from './demoClinic.ts';
import { type Draft, makeDraft } from './draft.ts';
import { addForms } from './forms.ts';
import { addExpenses, addLabPayments, addPatientPayments, addWalletMovements, addWallets } from './money.ts';
import { addPatients } from './patients.ts';
import { addSchedules, addTasks } from './planning.ts';
import { makeRandom } from './random.ts';
import { writeSharedRows } from './sharedRows.ts';
import { type Colleague, introduce, openAccounts, TEAM } from './team.ts';
import { addVisits } from './visits.ts';

/** Makes about 100,000 treatments, 150,000 appointments and 200,000 payments. */
const LARGE = { patients: 30_000, years: 5, furtherDoctors: 10, visitsPerDay: 8 };

/** What is written at once, so that a clinic of any size takes the same memory. */
const CHANGES_AT_ONCE = 5000;

const makeDoctor = (_: unknown, index: number): Colleague => {
  const [names, gender] = index % 2 ? ([MEN, 'm'] as const) : ([WOMEN, 'f'] as const);
  const [first_name = '', last_name = ''] = [names[index * 2], FAMILIES[index * 3]];
  return { key: `doctor-${index + 3}`, first_name, last_name, gender, roles: ['doctor'] };
};

const save = (services: Services, draft: Draft) => {
  while (draft.rows.length > 0) applyChanges(services, null, draft.rows.splice(0, CHANGES_AT_ONCE));
};

/**
 * The demonstration clinic after years of growth, in an empty database, written whole or not at all. Its members get
 * their password when the server starts.
 */
export const seedLargeClinic = async (services: Services, size = LARGE): Promise<void> => {
  const team = [...TEAM, ...Array.from({ length: size.furtherDoctors }, makeDoctor)];
  const users = await openAccounts(services, team);
  const draft = makeDraft(DEMO_CLINIC, makeRandom(20_261_222), makeCalendar(new Date()), -365 * size.years);
  services.store.transaction(() => {
    writeSharedRows(services, { years: size.years });
    introduce(services, team, users);
    addClinic(draft, { name: 'عيادة الياسمين', city: 'دمشق', currencies: ['USD', 'SYP_adjusted2026'] });
    const members = team.map(({ roles }, index) => addMember(draft, users[index] as string, roles).id);
    const doctors = members.filter((_, index) => team[index]?.roles.includes('doctor'));
    const [owner = '', ...others] = members;

    const catalogue = addCatalogue(draft, { chairs: doctors.length });
    addSchedules(draft, doctors);
    const patients = addPatients(draft, catalogue, size.patients);
    const wallets = addWallets(draft, owner);
    save(services, draft);

    for (const [index, memberId] of doctors.entries()) {
      const doctor = { memberId, profitShare: 0.4, expenseShare: 0.4 };
      const ownChair = { ...catalogue, chairs: catalogue.chairs.slice(index) };
      const treatments = addVisits(draft, ownChair, patients, [doctor], { visitsOn: () => size.visitsPerDay });
      addPatientPayments(draft, treatments, owner, { byInstalments: true });
      addLabPayments(draft, catalogue, treatments, owner);
      save(services, draft);
    }
    addExpenses(draft, catalogue, owner);
    addWalletMovements(draft, wallets, owner);
    addTasks(draft, [owner, ...others.slice(0, 2)]);
    addForms(draft, patients);
    save(services, draft);
  });
};
