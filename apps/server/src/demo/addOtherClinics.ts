/*
 * Fills an empty console with 75 accounts, their last visits and 60 clinics. Nearly everything
 * follows from an index: it decides a person's name, contact, age and device, and a clinic's name,
 * owner and opener. People are added first, since clinics take owners and colleagues from their
 * list; the clinics' rows are gathered and applied together, and one person is banned at the end.
 * Flags in the store keep later starts from adding the same again, so changed rules reach only
 * databases without the flag.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { ClientHeaders } from '../http/clientHeaders.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { banUser } from '../operators/bans.ts';
import { clinicAssignmentsOf } from '../operators/clinicAssignments.ts';
import { makeRandom } from '../sampleClinics/random.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChanges, type RowChange } from '../sync/applyChange.ts';
import { knownBuildsOf } from '../updates/knownBuilds.ts';
import { CITIES, CLINIC_KINDS, CLINIC_NAMES, FIRST_NAMES, LAST_NAMES } from './content/otherClinics.ts';
import { operatorEmails } from './hireOperators.ts';
import { smallClinic } from './smallClinic.ts';

/** An old web build, without the newest capabilities. */
const OLD_BUILD = {
  buildId: '7c1e90ab34d2f658',
  capabilities: ['whole_transactions', 'packed_uploads', 'grouped_refusals'],
};

/**
 * The device is spread last and replaces any that the install brings along.
 */
const app = (os: string, model: string, install: ClientHeaders): ClientHeaders => ({
  ...install,
  device: { kind: 'phone', os, model, client: 'Quorvelane' },
});
/**
 * Variant and version are defaults that the install may override, because it is spread after them;
 * the device may not be overridden.
 */
const browser = (client: string, install: ClientHeaders): ClientHeaders => ({
  variant: 'web',
  version: '0.1.0',
  ...install,
  device: { kind: 'computer', os: 'Windows', client },
});

/** What runs on the devices of other clinics: mostly the newest version, and some that nobody has updated for long. */
const INSTALLS: readonly ClientHeaders[] = [
  browser('Chrome', {}),
  app('Android', 'SM-A556B', { variant: 'android-play', version: '0.1.0', build: '12' }),
  browser('Edge', {}),
  app('Android', 'SM-A155F', { variant: 'android-play', version: '0.0.9', build: '9' }),
  browser('Firefox', {}),
  app('Android', 'SM-S921B', { variant: 'android-play', version: '0.1.0', build: '13' }),
  browser('Chrome', { build: OLD_BUILD.buildId, bundle: OLD_BUILD.buildId }),
  app('iOS', 'iPhone 13', { variant: 'ios', version: '0.0.9', build: '4' }),
  app('Android', 'SM-A057F', { variant: 'android-standalone', version: '0.1.0', build: '12' }),
  app('Android', 'SM-J600F', { variant: 'android-standalone', version: '0.0.8', build: '7' }),
  browser('Safari', {}),
  // From before builds said which version they are.
  app('Android', 'SM-J500H', { variant: 'android-standalone' }),
];

/**
 * Must exceed CLINICS: people 0 to 59 own the clinic of the same index, and the other 15 are the
 * pool of colleagues.
 */
const PEOPLE = 75;
const CLINICS = 60;
const YEAR = 365;

/** Clinics that an operator opened for their owners: every tenth. */
const isOnboarded = (clinic: number) => clinic % 10 === 4;
/** Clinics with two owners. */
const isShared = (clinic: number) => clinic % 20 === 7;
/** People who never used the account that somebody else had made for them. */
const isSilent = (person: number) => person % 9 === 5;
/**
 * Holds for 16, 41 and 66. Number 41 is silent as well.
 */
const isNameless = (person: number) => person % 25 === 16;
const hasEmail = (person: number) => person % 7 !== 3;
const hasPhone = (person: number) => person % 5 !== 2;
/**
 * An index into the people. It lies below CLINICS, so this person owns clinic 33, and no other
 * clinic has them on its team.
 */
const BANNED = 33;
/** Clinics that somebody of the support looks after. */
const ASSIGNED = [2, 9];

/**
 * Computed from the index alone, so an assignment can name a clinic without looking it up.
 */
const idOfClinic = (clinic: number) => stableId('demo-other-clinic', String(clinic));

/** Two of them have the same name, as happens in two cities. */
const nameOfClinic = (clinic: number): string => {
  // Holds for 4 and 45 among the 60 clinics.
  if (clinic % 41 === 4) return 'عيادة الأمل';
  // The kind changes with each clinic, the name only after all kinds had their turn. With four
  // kinds, clinic 9 would get kind 1 and name 2, both counted from 0.
  const kind = CLINIC_KINDS[clinic % CLINIC_KINDS.length];
  return `${kind} ${CLINIC_NAMES[Math.floor(clinic / CLINIC_KINDS.length) % CLINIC_NAMES.length]}`;
};

/**
 * Gives the operators' console something to find: people and small clinics, as many as a year brings. They are made up:
 * nobody knows a password of theirs, and no patient is told anything from there.
 */
export const addOtherClinics = (services: Services, now: Date): void => {
  const { accounts, rows, store } = services;
  // One generator serves dates, visits and teams alike, so they all draw from the same sequence.
  const random = makeRandom(66);
  // Up to half a day is taken off in addition, so that not everything happens at the same hour.
  // For 0 days the result still lies before now, within the last twelve hours.
  const daysAgo = (days: number) => new Date(now.getTime() - days * DAY_MS - random.whole(0, DAY_MS / 2));
  // The order of operatorEmails gives the roles below. A missing account leaves undefined, which
  // each use has to allow for.
  const operators = operatorEmails.map((email) => accounts.findAccount({ email })?.id);
  const [platformOwner, reseller, support] = operators;
  const signUp = store.sqlite.prepare('update accounts set created_at = ?, updated_at = ? where id = ?');
  const visit = store.sqlite.prepare(`
    insert into sessions (id, account_id, aal, amr, renewals, renewed_at, client, created_at)
    values (?, ?, 'aal1', '[]', 0, ?, ?, ?)
  `);

  // Adds one account, dated back, with a visit unless the person is silent, and returns its id.
  // The id's place in the list of people must equal the index, because addClinic finds owners by
  // it.
  const addPerson = (index: number): string => {
    const [first_name, firstLatin, gender] = FIRST_NAMES[index % FIRST_NAMES.length] as (typeof FIRST_NAMES)[number];
    const [last_name, lastLatin] = LAST_NAMES[index % LAST_NAMES.length] as (typeof LAST_NAMES)[number];
    const email = `${firstLatin}.${lastLatin}@demo.quorvelane.test`;
    // Five digits are enough up to index 76: person 1 gets 01301 at the end, person 74 gets 96274.
    // From 77 on the number would grow by a digit.
    const phone = `9639446${String(index * 1301).padStart(5, '0')}`;
    // Nobody may be left without a contact. Persons 17 and 52 fail both rules and get the email
    // nevertheless.
    const contact = hasEmail(index) || !hasPhone(index) ? { email, ...(hasPhone(index) && { phone }) } : { phone };
    const { id: userId } = accounts.addAccount({ ...contact, confirmed: true });

    // Spreads the sign-ups evenly over a year, newest first: person 0 came 5 days ago, person 74
    // came 365 days ago.
    const age = Math.round(((index + 1) / PEOPLE) * YEAR);
    const createdAt = daysAgo(age);
    signUp.run(createdAt.toISOString(), createdAt.toISOString(), userId);
    if (!isSilent(index)) {
      // About six in ten were here within the last week, or since they came if that is shorter;
      // the others at some time since their sign-up.
      const seenAt = random.chance(0.6) ? daysAgo(random.whole(0, Math.min(age, 6))) : daysAgo(random.whole(0, age));
      // Both dates lose a random part of a day, so a visit on the first day could fall before the
      // sign-up. The later one counts.
      const seconds = Math.floor(Math.max(seenAt.getTime(), createdAt.getTime()) / 1000);
      const install = JSON.stringify(INSTALLS[index % INSTALLS.length]);
      visit.run(stableId('demo-visit', userId), userId, seconds, install, createdAt.toISOString());
    }
    const [profile] = rows.find('user_profiles', { user_id: userId });
    const [preferences] = rows.find('user_preferences', { user_id: userId });
    if (profile && !isNameless(index)) rows.write('user_profiles', { ...profile, first_name, last_name, gender });
    // Whoever never came or gave no name cannot have finished the onboarding.
    if (preferences && !isSilent(index) && !isNameless(index))
      rows.write('user_preferences', { ...preferences, onboarding_completed: 1 });
    return userId;
  };

  // Records who opened the clinic and returns its rows without applying them. Its date stays
  // behind the owner's sign-up: clinic 59 opens 287 days ago, while its owner came 292 days ago.
  const addClinic = (index: number, people: readonly string[]): RowChange[] => {
    const id = idOfClinic(index);
    // Some days after its owner came.
    const at = daysAgo(Math.floor((index / PEOPLE) * YEAR)).toISOString();
    const owner = people[index] as string;
    // Falls back to the owner when there is no reseller account.
    const onboarded_by = (isOnboarded(index) && reseller) || owner;
    clinicOpeningsOf(store).add({ organization_id: id, onboarded_by, created_by: owner, opened_at: at });
    // Each of the 15 joins with a chance of 7 in 100, which makes about one colleague a clinic;
    // many clinics have none.
    const colleagues = people.slice(CLINICS).filter(() => random.chance(0.07));
    // In clinics 7, 27 and 47 the next person is the second owner, besides owning the clinic of
    // their own index.
    const team: [userId: string, roles: string[]][] = [
      [owner, ['doctor', 'owner']],
      ...(isShared(index) ? [[people[index + 1] as string, ['owner']] as [string, string[]]] : []),
      ...colleagues.map((userId): [string, string[]] => [userId, [random.pick(['doctor', 'assistant', 'admin'])]]),
    ];
    return smallClinic({ id, name: nameOfClinic(index), city: CITIES[(index * 3) % CITIES.length] ?? '', at, team });
  };

  const assignSupport = () => {
    // The accounts are checked before the flag is set, so a start without these operators leaves
    // the assignments to a later one.
    if (!support || !platformOwner || !store.replace('demo_assignments', 'added')) return;
    for (const clinic of ASSIGNED) {
      clinicAssignmentsOf(store).add({
        organization_id: idOfClinic(clinic),
        operator_id: support,
        assigned_by: platformOwner,
        reason: 'متابعة العيادة بعد التسجيل الذاتي',
      });
    }
  };

  knownBuildsOf(store).note(OLD_BUILD);
  store.transaction(() => {
    // Has a flag of its own and comes before the return below, so a database that already has the
    // clinics still gets its assignments.
    assignSupport();
    if (!store.replace('demo_other_clinics', 'added')) return;
    const people = Array.from({ length: PEOPLE }, (_, index) => addPerson(index));
    const clinics = Array.from({ length: CLINICS }, (_, index) => addClinic(index, people));
    // One list for all clinics, after everybody on their teams exists.
    applyChanges(services, null, clinics.flat());
    if (!platformOwner) return;
    const ban = { actorId: platformOwner, reason: 'payment_fraud', note: 'دفع ببطاقات مسروقة' } as const;
    // Comes last, when the clinic of the banned person is there to be banned with its owner.
    banUser(services, people[BANNED] as string, ban);
  });
};
