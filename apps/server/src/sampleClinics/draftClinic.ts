import { makeCashBook } from './cashBook.ts';
import { addCatalogue, addChairs, type ListedService } from './catalogue.ts';
import { addBackups, addClinic, addMember, type ClinicCard, type Member, widenRights } from './clinic.ts';
import { DOCTORS, OPENING_HOURS, type Task } from './content/clinic.ts';
import type { KnownPatient } from './content/people.ts';
import { makeDiary } from './diary.ts';
import { addDocuments, addYearsOfRadiographs } from './documents.ts';
import type { Draft, Drafting } from './draft.ts';
import { addForms } from './forms.ts';
import { addInvites, yearsOfInvites } from './invites.ts';
import { addPatientPayments } from './patientPayments.ts';
import { addPatients } from './patients.ts';
import { addLectures, addOwnersRows } from './personal.ts';
import { addBlockedTimes, addOpeningHours, addOwnHours, addTasks } from './planning.ts';
import { yearsOfAbsence, yearsOfTasks } from './routine.ts';
import { addExpenses, addLabPayments, addPayouts } from './spending.ts';
import { addTreatments, type Doctor } from './treatments.ts';
import { addWalletMovements, addWallets } from './wallets.ts';

export type Plan = {
  card: ClinicCard;
  /** To whom its bank account belongs. */
  accountHolder: string;
  tasks: readonly Task[];
  firstPatients: readonly KnownPatient[];
  /** Offered besides those that the clinic does every day. */
  rareServices?: readonly ListedService[];
  /** The number of all patients, the first ones included. */
  patients: number;
  /** The visits of each doctor on a day: when the clinic opened, and by now. */
  visitsThen: number;
  visitsNow: number;
  /** Whether its years are full of meetings, leave and done tasks. */
  isLargeOffice?: boolean;
  /** One patient has been treated every so many days since the clinic opened. */
  regularEvery?: number;
  /** Leaves out documents and backups, since nobody uploads their files. */
  hasNoFiles?: boolean;
};

const FULL_DAY = 8;

/** A full day first, a quiet one after it, and less and less booked further ahead. */
const makeVisitsOn = ({ calendar, random, firstDay }: Draft, { visitsThen, visitsNow }: Plan) => {
  const isOpen = (day: number) => Boolean(OPENING_HOURS[calendar.weekday(day)]);
  const fullDay = isOpen(0) ? 0 : 1;
  const quietDay = isOpen(fullDay + 1) ? fullDay + 1 : fullDay + 2;
  return (day: number): number => {
    if (day === fullDay) return Math.max(FULL_DAY, visitsNow);
    if (day === quietDay) return 1;
    const progress = Math.min(1, (day - firstDay) / -firstDay) ** 3;
    const usual = visitsThen + (visitsNow - visitsThen) * progress;
    const wanted = day > 0 ? usual * Math.max(0.2, 1 - day / 30) : usual;
    return Math.floor(wanted) + (random.chance(wanted % 1) ? 1 : 0);
  };
};

const addDoctors = (draft: Draft, members: readonly Member[], plan: Plan): Doctor[] => {
  const { add, clinicId } = draft;
  const ids = members.map(({ id }) => id);
  const chairs = addChairs(draft, ids.length);
  const absences = addBlockedTimes(draft, ids, plan.isLargeOffice ? yearsOfAbsence(draft, ids.length) : []);
  const visitsOn = makeVisitsOn(draft, plan);
  return ids.map((memberId, index) => {
    const { hours, prefers, ...terms } = DOCTORS[index % DOCTORS.length] as (typeof DOCTORS)[number];
    if (hours) addOwnHours(draft, memberId, hours);
    if (prefers) {
      const preference = { organization_id: clinicId, member_id: memberId, preferred_day_period: prefers };
      add('member_scheduling_preferences', preference);
    }
    const diary = makeDiary(draft, hours ?? OPENING_HOURS, absences[index] ?? [], visitsOn);
    return { ...terms, memberId, chairOn: chairs[index] as Doctor['chairOn'], diary };
  });
};

/** Rows that only a clinic with several people has. */
const addColleaguesRows = (draft: Draft, [owner, , , teacher]: readonly Member[], { isLargeOffice }: Plan): void => {
  if (!owner || !teacher) return;
  addOwnersRows(draft, owner);
  addInvites(draft, owner);
  if (isLargeOffice) yearsOfInvites(draft, owner);
  addLectures(draft, teacher);
  widenRights(draft, teacher, 'labs', 'add');
};

/** A clinic that has worked since its first day, with all that its people wrote down until now. */
export function* draftClinic(
  draft: Draft,
  plan: Plan,
  team: readonly { userId: string; roles: readonly string[] }[],
): Drafting {
  addClinic(draft, plan.card);
  const members = team.map(({ userId, roles }) => addMember(draft, userId, roles));
  const recordedBy = (members[0] as Member).id;
  addOpeningHours(draft);
  const catalogue = addCatalogue(draft, plan.rareServices ?? []);
  const treating = members.filter(({ roles }) => roles.includes('doctor'));
  const doctors = addDoctors(draft, treating, plan);
  // A clinic without patients opens tomorrow.
  if (plan.patients === 0) return;
  const patients = yield* addPatients(draft, catalogue.patientLabels, plan);
  const treatments = yield* addTreatments(draft, catalogue, patients, doctors, plan.regularEvery);

  const cashBook = makeCashBook(draft);
  const wallets = addWallets(draft, recordedBy, plan.accountHolder);
  yield* addPatientPayments(draft, cashBook, patients, { wallets, recordedBy });
  yield* addExpenses(draft, cashBook, catalogue, treatments, recordedBy);
  yield* addLabPayments(draft, cashBook, catalogue, treatments, recordedBy);
  for (const doctor of doctors) yield* addPayouts(draft, cashBook, treatments, doctor, recordedBy);
  addWalletMovements(draft, cashBook, wallets, recordedBy);

  const office = members.slice(0, 3).map(({ id }) => id);
  addTasks(draft, [...plan.tasks, ...(plan.isLargeOffice ? yearsOfTasks(draft) : [])], office);
  addForms(draft, patients);
  if (!plan.hasNoFiles) {
    addDocuments(draft, treatments);
    if (plan.isLargeOffice) yield* addYearsOfRadiographs(draft, treatments);
    addBackups(draft);
  }
  addColleaguesRows(draft, members, plan);
}
