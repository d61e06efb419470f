/*
 * Gathers what the database knows of one account at the moment it is judged, as counts and flags
 * without a verdict. It stops early when the account is gone, then compares the sign-up with
 * others, reads the clinics the account opened with their members and invitations, and last
 * samples what was entered in each clinic. The SQLite queries are synchronous and block the event
 * loop, so `rest` is awaited between the parts, with the caller's signal.
 */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { rest } from '../jobs/inSteps.ts';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import type { Services } from '../services.ts';
import type { Store } from '../store/store.ts';
import { commonAmountsOf } from './commonAmounts.ts';
import { isNonsense } from './isNonsense.ts';
import { type Content, countLinks, readContent } from './readContent.ts';
import { type SignUpRow, signUpsOf } from './signUps.ts';

export const BURST_MS = 10 * MINUTE_MS;
/** So many others within that time are no coincidence. */
export const BURST_SIZE = 3;
const MONTH_MS = 30 * DAY_MS;
/** Nobody opens more for honest reasons within weeks. */
const MOST_CLINICS = 3;

/** What is known of an account when it is judged. */
export type Facts = {
  email: string | null;
  /** With its "+". */
  phone: string | null;
  hasProvenPhone: boolean;
  /**
   * Counted from the sign-up to the `now` that was passed in, with fractions: 90 minutes are 1.5.
   */
  hoursOld: number;
  /** How many other accounts: colleagues in a clinic are not among them. */
  others: {
    sameMailbox: number;
    sameAddressInDay: number;
    sameAddressInBurst: number;
    sameBrowserInBurst: number;
    /** Within a month, and how many of them are banned. */
    sameAddressInMonth: number;
    bannedAtAddress: number;
  };
  activeDays: number;
  isNamed: boolean;
  /** Somebody else's clinic has taken them in. */
  isEmployed: boolean;
  clinic?: { name: string; country: string | null; city: string | null; secondsAfterSignUp: number };
  joinedMembers: number;
  openInvites: number;
  /** How many names of the user, of the clinics and of invited people contain a link. */
  links: number;
  contents: Content[];
  commonAmounts: ReadonlyMap<string, number>;
};

/**
 * Holds the user too, as soon as they belong to an organization; whoever belongs to none gets an
 * empty set. Associations with a `disabled_at` count as well.
 */
const colleaguesOf = ({ sqlite }: Store, userId: string): ReadonlySet<string | null> =>
  new Set(
    sqlite
      .prepare<[string], string | null>(`
        select user_id from user_organization_associations where organization_id in (
          select organization_id from user_organization_associations where user_id = ?
        )
      `)
      .pluck()
      .all(userId),
  );

/**
 * The ids go in as one JSON array, so the same statement fits any number of them. `distinct` keeps
 * a user with several bans from counting twice.
 */
const countBanned = ({ sqlite }: Store, userIds: readonly string[]): number =>
  sqlite
    .prepare<[string], number>(
      'select count(distinct user_id) from user_bans where user_id in (select value from json_each(?))',
    )
    .pluck()
    .get(JSON.stringify(userIds)) ?? 0;

const readOthers = (store: Store, signUp: SignUpRow): Facts['others'] => {
  const signUps = signUpsOf(store);
  const colleagues = colleaguesOf(store, signUp.account_id);
  const withoutColleagues = (userIds: readonly string[]) => userIds.filter((userId) => !colleagues.has(userId));
  const near = (column: 'address' | 'browser', withinMs: number) =>
    withoutColleagues(signUps.near(column, signUp, withinMs));
  // Kept as a list because it is both counted and searched for bans: `bannedAtAddress` can't
  // exceed `sameAddressInMonth`.
  const inMonth = near('address', MONTH_MS);
  return {
    sameMailbox: withoutColleagues(signUps.withSameMailbox(signUp)).length,
    sameAddressInDay: near('address', DAY_MS).length,
    sameAddressInBurst: near('address', BURST_MS).length,
    sameBrowserInBurst: near('browser', BURST_MS).length,
    sameAddressInMonth: inMonth.length,
    bannedAtAddress: countBanned(store, inMonth),
  };
};

/**
 * Takes two days from each session, that of its start and that of its last renewal or sighting,
 * and counts the different ones. A session begun on the 18th and last seen on the 20th gives 2,
 * even if it was used on the 19th. Without `coalesce`, a null `seen_at` would make `max` null and
 * lose `renewed_at`.
 */
const countActiveDays = ({ sqlite }: Store, userId: string): number =>
  sqlite
    .prepare<{ userId: string }, number>(`
      select count(distinct day) from (
        select substr(created_at, 1, 10) as day from sessions where account_id = @userId
        union select date(max(renewed_at, coalesce(seen_at, 0)), 'unixepoch') from sessions where account_id = @userId
      )
    `)
    .pluck()
    .get({ userId }) ?? 0;

/**
 * Also the ceiling of `openInvites`, and of the invited names that are searched for links.
 */
const MOST_INVITES = 200;

const readInvites = ({ sqlite }: Store, userId: string) =>
  sqlite
    .prepare<[string, number], { status: string | null; invited_name: string | null }>(
      'select status, invited_name from user_organization_invites where inviter_user_id = ? limit ?',
    )
    .all(userId, MOST_INVITES);

/** Undefined when the account is gone. */
export const readFacts = async (
  services: Services,
  signUp: SignUpRow,
  now: Date,
  signal: AbortSignal,
): Promise<Facts | undefined> => {
  const { accounts, rows, store } = services;
  const userId = signUp.account_id;
  const account = accounts.findAccount({ id: userId });
  if (!account) return undefined;
  const proven = accounts.provenContactsOf(userId);
  const others = readOthers(store, signUp);
  await rest(signal);

  const openings = clinicOpeningsOf(store).since(userId, '').slice(0, MOST_CLINICS);
  // An opening whose organization can't be read any more is dropped here, so nothing below meets a
  // missing clinic.
  const clinics = openings.flatMap(({ organization_id }) => rows.read('organizations', organization_id) ?? []);
  const own = new Set(clinics.map(({ id }) => id));
  const [first] = clinics;
  const members = clinics.flatMap(({ id }) => rows.find('user_organization_associations', { organization_id: id }));
  const invites = readInvites(store, userId);
  const [profile] = rows.find('user_profiles', { user_id: userId });
  // Both parts must be there and sensible for `isNamed`. Without a profile both are undefined,
  // which gives false.
  const name = [profile?.first_name, profile?.last_name];
  const signedUpAt = Date.parse(signUp.created_at);
  const facts = {
    email: account.email,
    phone: account.phone && `+${account.phone}`,
    hasProvenPhone: proven.phone !== null,
    hoursOld: (now.getTime() - signedUpAt) / HOUR_MS,
    others,
    activeDays: countActiveDays(store, userId),
    isNamed: name.every((part) => part && !isNonsense(part)),
    isEmployed: rows
      .find('user_organization_associations', { user_id: userId, disabled_at: null })
      .some(({ organization_id }) => !own.has(organization_id ?? '')),
    clinic: first && {
      name: first.name ?? '',
      country: first.country,
      city: first.city,
      secondsAfterSignUp: Math.round((Date.parse(openings[0]?.opened_at ?? '') - signedUpAt) / 1000),
    },
    joinedMembers: members.filter(({ joined_using_invite_id }) => joined_using_invite_id).length,
    openInvites: invites.filter(({ status }) => status === 'pending').length,
    links: countLinks([
      ...name,
      ...clinics.flatMap((clinic) => [clinic.name, clinic.city]),
      ...invites.map(({ invited_name }) => invited_name),
    ]),
  };
  await rest(signal);

  const contents: Content[] = [];
  // One clinic after the other: `readContent` pauses between its queries, and clinics read side by
  // side would fill each other's pauses.
  for (const id of own) contents.push(await readContent(services, id, signal));
  // The prices common elsewhere are only read when a sample has a price to compare with them; else
  // the map is empty.
  const hasAmounts = contents.some(({ amounts }) => amounts.length > 0);
  return { ...facts, contents, commonAmounts: hasAmounts ? await commonAmountsOf(store).read(now, signal) : new Map() };
};
