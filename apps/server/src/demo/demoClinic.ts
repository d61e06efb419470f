/*
 * Seeds two demonstration clinics and what is staged around them. seedDemoClinic is the way in:
 * makeClinics runs only where the first clinic has no row yet, and drafts both clinics inside one
 * store transaction, while the steps after it run again on later calls and work with what the
 * database then holds. The clinic ids and the first patient's id are derived, not drawn, so a
 * later start meets the same rows. Which size was once built is read back from the accounts by
 * isLarge.
 */
import { clinicsWithLateFiles } from '../backups/provideFile.ts';
import { calendarLinksOf } from '../googleCalendar/calendarLinks.ts';
import { inviteSettersOf } from '../invites/inviteSetters.ts';
import { renewRates } from '../rates/renewRates.ts';
import { makeCalendar } from '../sampleClinics/calendar.ts';
import { TASKS, TASKS_OF_SECOND_CLINIC } from '../sampleClinics/content/clinic.ts';
import { SYRIA } from '../sampleClinics/content/countries.ts';
import { type ClinicFrame, type Currency, type Draft, makeDraft } from '../sampleClinics/draft.ts';
import { draftClinic, type Plan } from '../sampleClinics/draftClinic.ts';
import { introduce } from '../sampleClinics/introduce.ts';
import { addInvite } from '../sampleClinics/invites.ts';
import { sharedRows } from '../sampleClinics/sharedRows.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { makeConverter } from '../sync/makeConverter.ts';
import { addMissingTips } from '../tips/addMissingTips.ts';
import { addDevices } from './addDevices.ts';
import { addOtherClinics } from './addOtherClinics.ts';
import { addSignUps } from './addSignUps.ts';
import { askSupport } from './askSupport.ts';
import { GIVEN_UP_SERVICES, LONG_PRICE_LIST } from './content/longPriceList.ts';
import { FIRST_PATIENTS, RECEPTIONIST } from './content/people.ts';
import { countCopies } from './countCopies.ts';
import { DEMO_CLINIC, SECOND_CLINIC } from './demoClinics.ts';
import { giveDocuments } from './giveDocuments.ts';
import { giveFaces } from './giveFaces.ts';
import { hireColleagues } from './hireColleagues.ts';
import { hireOperators } from './hireOperators.ts';
import { tellHistory } from './history.ts';
import { limitRights } from './limitRights.ts';
import { givePassword } from './memberPasswords.ts';
import { playReminders } from './reminders.ts';
import { emailOf, makeStaff, makeTeam, openAccounts } from './team.ts';

export { DEMO_CLINIC, SECOND_CLINIC };

/**
 * The first patient is split off because JASMINE gives this one the fixed id below, which
 * giveDocuments later uses to name the patient.
 */
const [firstPatient, ...nextPatients] = FIRST_PATIENTS;
/** A stable id, by which each start finds the patient again. */
const FIRST_PATIENT = stableId('demo', DEMO_CLINIC, 'patient_profiles', '1');

/**
 * In days and without leap days: the large clinic's five years begin on day -1825.
 */
const YEAR = 365;

const ROWS_AT_ONCE = 5000;

/**
 * The picked fields go on to draftClinic as they are. The three added here are used up by
 * makeClinics itself, for the first day, the team and the frame.
 */
type Size = Pick<Plan, 'patients' | 'visitsThen' | 'visitsNow' | 'rareServices' | 'isLargeOffice' | 'regularEvery'> & {
  years: number;
  doctors: number;
  currencies: readonly Currency[];
};

/**
 * `satisfies` checks each entry against Size but keeps the literal keys, so `keyof typeof SIZES`
 * is 'small' | 'large' and not any string.
 */
const SIZES = {
  small: {
    years: 2,
    doctors: 3,
    patients: 180,
    visitsThen: 0.3,
    visitsNow: 2.6,
    rareServices: GIVEN_UP_SERVICES,
    currencies: ['USD', 'SYP_adjusted2026', 'EUR'],
  },
  large: {
    years: 5,
    doctors: 13,
    patients: 30_000,
    visitsThen: 8.4,
    visitsNow: 12,
    regularEvery: 9,
    isLargeOffice: true,
    rareServices: LONG_PRICE_LIST,
    currencies: ['USD', 'SYP_adjusted2026'],
  },
} as const satisfies Record<string, Size>;

/**
 * Only a part of a Plan: the numbers of patients and visits are missing until makeClinics spreads
 * the chosen size over it.
 */
const JASMINE = {
  card: {
    name: 'عيادة الياسمين',
    city: 'دمشق',
    latitude: 33.5138,
    longitude: 36.2765,
    phones: ['+963112345678', '+963933345678'],
    simulation: 'demo',
    looks: { hour_cycle: 'h12', numbering_system: 'follow_locale' },
  },
  accountHolder: 'رنا الحلبي',
  firstPatients: [{ ...firstPatient, id: FIRST_PATIENT }, ...nextPatients],
  tasks: TASKS,
} satisfies Partial<Plan>;

/**
 * A whole Plan with its own load, so its 14 patients stay the same for both sizes. Only its
 * currencies follow the chosen size, through the frame.
 */
const LIGHT = {
  card: {
    name: 'عيادة النور',
    city: 'حلب',
    latitude: 36.2021,
    longitude: 37.1343,
    phones: ['+963212345678'],
    simulation: 'demo',
    looks: { hour_cycle: 'h24', numbering_system: 'latn', primary_hex_color: '#7c3f98' },
  },
  accountHolder: 'رنا الحلبي',
  firstPatients: [],
  tasks: TASKS_OF_SECOND_CLINIC,
  patients: 14,
  visitsThen: 0.3,
  visitsNow: 2,
} satisfies Plan;

/** The owner of both clinics wants a doctor of the first to help in the second. */
const inviteDoctor = (draft: Draft, ownerId: string) => {
  // The first of the team is skipped, as that account sends the invite.
  const [, doctor] = makeTeam(3);
  if (!doctor) return;
  const name = `${doctor.first_name} ${doctor.last_name}`;
  addInvite(draft, ownerId, { name, email: emailOf(doctor), gender: 'male', role: 'doctor', day: -2 });
};

const makeClinics = async (services: Services, size: keyof typeof SIZES, now: Date): Promise<void> => {
  const { store, rows } = services;
  const { years, doctors, currencies, ...load } = SIZES[size];
  const team = makeTeam(doctors);
  const users = openAccounts(services, team);
  const calendar = makeCalendar(now);
  const firstDay = -years * YEAR;
  // One transaction holds all rows of both clinics, because seedDemoClinic later takes the first
  // clinic's row as the sign that there is nothing left to make.
  store.transaction(() => {
    renewRates(services, now);
    addMissingTips(services, now);
    applyChanges(services, null, sharedRows(calendar, firstDay));
    introduce(services, team, users);

    const convertFor = makeConverter(rows);
    // What both clinics have in common. Only the id and the opening day differ: the second one
    // opens 60 days back.
    const frame = (clinicId: string, opened: number): ClinicFrame => ({
      clinicId,
      currencies,
      calendar,
      country: SYRIA,
      firstDay: opened,
      // Equal currencies skip the lookup and so need no rate. A missing rate ends the seeding with
      // an error, so that no amount without a value gets into the rows.
      convert: (amount, from, to, at) => {
        const converted = from === to ? amount : convertFor(clinicId, amount, from, to, at);
        if (converted === null) throw new Error(`No rate from ${from} to ${to} at ${at}`);
        return converted;
      },
    });
    // Pairs by index, so openAccounts must give the ids in the order of the team.
    const members = team.map(({ roles }, index) => ({ userId: users[index] as string, roles }));
    // Called after each step of a draft, when there may be nothing to write yet.
    const write = (changes: readonly RowChange[]) => {
      if (changes.length > 0) applyChanges(services, null, changes);
    };
    const clinic = makeDraft(frame(DEMO_CLINIC, firstDay), 20_261_222);
    // The yielded value is ignored: each pause of draftClinic is just the chance to take rows out,
    // so that 30,000 patients need not pile up in memory. `load` comes last and would win over the
    // same key in JASMINE.
    for (const _ of draftClinic(clinic.draft, { ...JASMINE, ...load }, members)) write(clinic.takeRows(ROWS_AT_ONCE));
    write(clinic.takeRows());
    const second = makeDraft(frame(SECOND_CLINIC, -60), 7);
    for (const _ of draftClinic(second.draft, LIGHT, members.slice(0, 1))) write(second.takeRows(ROWS_AT_ONCE));
    // Has to come before the closing takeRows, since the invite goes into the draft and would
    // otherwise stay there unwritten.
    inviteDoctor(second.draft, users[0] as string);
    write(second.takeRows());
    // Goes through the whole table, so it waits until the rows of the second clinic are written.
    for (const invite of rows.find('user_organization_invites', {})) inviteSettersOf(store).noteSender(invite);
  });
};

/** Whoever has calendars of Google has linked an account there, and can end that. */
const linkCalendarAccounts = ({ accounts, rows, store }: Services): void => {
  const links = calendarLinksOf(store);
  for (const { user_id } of rows.find('user_external_calendars', { is_primary: 1 })) {
    const account = user_id ? accounts.findAccount({ id: user_id }) : undefined;
    // Passing over accounts that already have a link lets this run on every start without
    // replacing one.
    if (!account || links.find(account.id)) continue;
    links.save({ account_id: account.id, subject: account.id, email: account.email ?? '', needs_consent: 0 });
  }
};

/** Whether the demonstration is a large one, also if an earlier version made it. */
const isLarge = ({ accounts }: Services) => {
  // Of the two sizes only the large one opens an account for the last of 13 doctors, so that email
  // decides. If the number in SIZES were raised, a large demonstration made before would no longer
  // be recognised.
  const last = makeTeam(SIZES.large.doctors).at(-1);
  return last !== undefined && accounts.findAccount({ email: emailOf(last) }) !== undefined;
};

type Options = {
  /** Without one nobody can sign in until a later call brings it. */
  password?: string;
  /**
   * Decides what is made only while the first clinic is missing. Later calls can't resize it.
   */
  size?: keyof typeof SIZES;
  /** Also many other people and clinics, for whoever runs the service. */
  withOthers?: boolean;
  now?: Date;
};

/**
 * Fills a database that has no demonstration clinic with one, and with a second, small one of the same owner. What
 * is there already stays; only the password that the members were given is kept up to date.
 */
export const seedDemoClinic = async (
  services: Services,
  { password, size = 'small', withOthers, now = new Date() }: Options,
): Promise<void> => {
  for (const id of [DEMO_CLINIC, SECOND_CLINIC]) clinicsWithLateFiles(services.store).add(id);
  if (!services.rows.read('organizations', DEMO_CLINIC)) await makeClinics(services, size, now);
  linkCalendarAccounts(services);
  // Must follow makeClinics, which opens the accounts this looks at. A small demonstration that is
  // called again with 'large' thus keeps the helpers and faces of a small one.
  const hasStaff = isLarge(services);
  const helpers = [RECEPTIONIST, ...(hasStaff ? makeStaff() : [])];
  await hireColleagues(services, DEMO_CLINIC, helpers, now);
  await giveFaces(services, [...makeTeam(SIZES[hasStaff ? 'large' : 'small'].doctors), ...helpers], now);
  await giveDocuments(services, { clinics: [DEMO_CLINIC, SECOND_CLINIC], patient: FIRST_PATIENT }, now);
  await askSupport(services, { isLarge: hasStaff, now });
  limitRights(services, DEMO_CLINIC, now);
  playReminders(services, [DEMO_CLINIC, SECOND_CLINIC], now);
  hireOperators(services);
  if (withOthers) {
    addOtherClinics(services, now);
    await addSignUps(services, now);
  }
  if (password) await givePassword(services, password);
  tellHistory(services, DEMO_CLINIC, { isWhole: size === 'large', hasImport: !hasStaff, now });
  countCopies(services, [DEMO_CLINIC, SECOND_CLINIC], now);
  // A new password ends the sessions before it.
  addDevices(services, now);
};
