/*
 * Defines what a review set consists of: the markets, the kinds of clinic and the personas. The
 * chosen markets are first turned into planned clinics; from these come the memberships of each
 * persona and the plan that the generator fills a clinic by. The keys A, B and C hold it together,
 * as kinds, personas and planned clinics all refer to them. It is plain data and pure functions,
 * but a change to the figures changes the rows that a seed gives.
 */
import type { AppReviewClinic, AppReviewMarket, AppReviewMembership } from '@quorvelane/superadmin-db/appReview';
import { TASKS, TASKS_OF_SECOND_CLINIC } from '../sampleClinics/content/clinic.ts';
import { type Country, EGYPT, EMIRATES, SAUDI_ARABIA } from '../sampleClinics/content/countries.ts';
import type { Colleague } from '../sampleClinics/content/people.ts';
import type { Plan } from '../sampleClinics/draftClinic.ts';

/** To be raised when the same seed no longer gives the same clinics. */
export const SPEC_VERSION = 1;

type Market = {
  country: Country;
  /** The local price of a service that costs a dollar in Damascus: what is usual there, not the exchange rate. */
  unitsPerDollar: number;
  city: { city: string; latitude: number; longitude: number };
  phone: string;
};

/**
 * The factor applies to amounts that aren't in the local currency yet: 25 becomes 250 in Saudi
 * Arabia and 1250 in Egypt. The record type demands an entry for each market.
 */
export const MARKETS: Readonly<Record<AppReviewMarket, Market>> = {
  ae: {
    country: EMIRATES,
    unitsPerDollar: 10,
    city: { city: 'دبي', latitude: 25.2048, longitude: 55.2708 },
    phone: '+97142000100',
  },
  sa: {
    country: SAUDI_ARABIA,
    unitsPerDollar: 10,
    city: { city: 'الرياض', latitude: 24.7136, longitude: 46.6753 },
    phone: '+966110000100',
  },
  eg: {
    country: EGYPT,
    unitsPerDollar: 50,
    city: { city: 'القاهرة', latitude: 30.0444, longitude: 31.2357 },
    phone: '+20220000100',
  },
};

type Kind = Pick<Plan, 'patients' | 'visitsThen' | 'visitsNow' | 'tasks'> & {
  name: string;
  purpose: string;
  /** For how long it has been open. */
  days: number;
};

/**
 * The const assertion keeps the keys as literals for the type below, while satisfies still checks
 * each entry. The days become the negative first day of the calendar, so A begins at day -300. C
 * has no patients and no visits and stays empty.
 */
const KINDS = {
  A: {
    name: 'مركز النخبة لطب الأسنان',
    purpose: 'عيادة كبيرة يعمل فيها فريق',
    days: 300,
    patients: 120,
    visitsThen: 0.4,
    visitsNow: 2.5,
    tasks: TASKS,
  },
  B: {
    name: 'عيادة الابتسامة',
    purpose: 'عيادة طبيبة واحدة',
    days: 150,
    patients: 40,
    visitsThen: 0.8,
    visitsNow: 3,
    tasks: TASKS_OF_SECOND_CLINIC.slice(0, 1),
  },
  C: {
    name: 'عيادة الأمل',
    purpose: 'عيادة جديدة بلا مرضى',
    days: 1,
    patients: 0,
    visitsThen: 0,
    visitsNow: 0,
    tasks: [],
  },
} as const satisfies Record<string, Kind>;

/**
 * A further kind also needs a place in clinicsFor and in the worksIn of the personas, or no set
 * will contain it.
 */
type ClinicKey = keyof typeof KINDS;

/**
 * Stands apart from the list because planOf also takes the account holder's name from it. The
 * owner works in all kinds, so no clinic is without one, whichever markets are chosen.
 */
const OWNER = {
  key: 'owner',
  first_name: 'ليلى',
  last_name: 'منصور',
  gender: 'f',
  roles: ['owner', 'doctor'],
  worksIn: ['A', 'B', 'C'],
  shows:
    'Owns all clinics of this demo and can see and change everything in them: patients, treatments, appointments, money, team and settings',
} as const;

/** The accounts of a slot, the main one first. */
export const PERSONAS: readonly (Colleague & { shows: string; worksIn: readonly ClinicKey[] })[] = [
  OWNER,
  {
    key: 'doctor',
    first_name: 'خالد',
    last_name: 'سليمان',
    gender: 'm',
    roles: ['doctor'],
    worksIn: ['A'],
    shows: "Works as a dentist in the large clinic and sees all patients, but only the dentist's own payments",
  },
  {
    key: 'assistant',
    first_name: 'سارة',
    last_name: 'يوسف',
    gender: 'f',
    roles: ['assistant'],
    worksIn: ['A'],
    shows: 'Works at the front desk of the large clinic: adds patients, books appointments and takes payments',
  },
];

/**
 * Narrows the key to the known kinds, so that it can be used to look one up.
 */
export type PlannedClinic = Pick<AppReviewClinic, 'key' | 'name' | 'city' | 'market' | 'currency' | 'purpose'> & {
  key: ClinicKey;
};

/**
 * One clinic for each market, the largest first. A single market also gets an empty one, to show how the application
 * looks at first.
 */
export const clinicsFor = ([first, ...others]: readonly AppReviewMarket[]): PlannedClinic[] => {
  if (!first) return [];
  // Example: sa alone gives A and C, both there; ae, sa and eg give A, B and C in that order. Up
  // to three different markets the keys stay distinct, which matters because createSet derives the
  // clinic ids from them.
  const kinds: [ClinicKey, AppReviewMarket][] =
    others.length === 0
      ? [
          ['A', first],
          ['C', first],
        ]
      : [
          ['A', first],
          ...others.map((market, index): [ClinicKey, AppReviewMarket] => [index === 0 ? 'B' : 'C', market]),
        ];
  return kinds.map(([key, market]) => {
    const { name, purpose } = KINDS[key];
    const { city, country } = MARKETS[market];
    return { key, name, purpose, market, city: city.city, currency: country.currency };
  });
};

/**
 * Keeps the order of the clinics and copies the roles, so that callers don't share the constant's
 * array. For sa and eg the owner gets A and B, the doctor only A. An empty result means that the
 * persona has no place in the set.
 */
export const membershipsOf = (
  { worksIn, roles }: (typeof PERSONAS)[number],
  clinics: readonly PlannedClinic[],
): AppReviewMembership[] =>
  clinics
    .filter(({ key }) => worksIn.includes(key))
    .map(({ key, name }) => ({ clinicKey: key, clinicName: name, roles: [...roles] }));

/** What the generator needs for a clinic. */
export const planOf = ({ key, market }: Pick<PlannedClinic, 'key' | 'market'>): { plan: Plan; days: number } => {
  // The purpose is meant for people and is kept out of the plan. What remains in load are the
  // patients, the visits and the tasks; the days go back beside the plan, since the caller needs
  // them for the calendar.
  const { name, purpose: _, days, ...load } = KINDS[key];
  const { city, phone } = MARKETS[market];
  return {
    days,
    plan: {
      ...load,
      card: {
        ...city,
        name,
        phones: [phone],
        simulation: 'app_review',
        looks: { hour_cycle: 'h12', numbering_system: 'follow_locale' },
      },
      accountHolder: `${OWNER.first_name} ${OWNER.last_name}`,
      firstPatients: [],
      hasNoFiles: true,
    },
  };
};
