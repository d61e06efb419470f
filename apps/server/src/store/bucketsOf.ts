import { describe, type TableName } from '@quorvelane/domain/tables';
import { type Audience, audienceOf, type FindRows, hiddenFrom } from '../rights/readRights.ts';
import type { AnyRow } from './anyRow.ts';
import { clinicOf, type ReadRow } from './clinicOf.ts';

/**
 * A bucket of the sync: the rows of one clinic for one audience, of one user, or for everybody. Dated rows have the
 * year in it, so that devices can download the past last. Each bucket is named after these values. When a new version
 * of the server divides a table's rows differently, existing rows stay in their old bucket until they change, and no
 * device notices.
 */
export type SyncBucket = {
  scope: string;
  audience: Audience;
  priority: number;
  /** For rows with pictures in them also the month, as in 202612: a year would be too much to download at once. */
  year: number | null;
  /** Columns that the readers of this bucket don't get. */
  without?: readonly string[];
};

export const EVERYBODY = 'everybody';
/** The audience of a user's ban, the one thing that a banned user still gets. */
export const BAN = 'ban';
const USER = 'user:';
export const userScope = (userId: string) => `${USER}${userId}`;
export const isUserScope = (scope: string) => scope.startsWith(USER);

const OUTSIDERS = 'outsiders@';
/** The clinic whose own members are left out of an audience; undefined for any other audience. */
export const closedToMembersOf = (audience: Audience): string | undefined =>
  audience.startsWith(OUTSIDERS) ? audience.slice(OUTSIDERS.length) : undefined;

/** What `bucketsOf` needs to know of people: the clinics in which a user is an active member, and the reverse. */
export type People = {
  clinicsOf(userId: string): string[];
  /** Also those that the user has left. */
  allClinicsOf(userId: string): string[];
  usersOf(organizationId: string): string[];
  /** Whether colleagues in other clinics may know when the user works. */
  sharesHours(userId: string): boolean;
};

const yearOf = (table: TableName, row: AnyRow, read: ReadRow): number | null => {
  const { datedBy, priority, columns } = describe(table);
  const value = datedBy && row[datedBy];
  if (typeof value !== 'string') return null;
  const parentTable = columns[datedBy as string]?.to as TableName | undefined;
  if (!parentTable) return Number(priority === 4 ? value.slice(0, 7).replace('-', '') : value.slice(0, 4)) || null;
  const parent = read(parentTable, value);
  return parent ? yearOf(parentTable, parent as AnyRow, read) : null;
};

/** A calendar is its owner's; colleagues get those shared with the team, and when something is in them. */
const isSharedWithColleagues = (table: TableName, row: AnyRow, read: ReadRow) => {
  if (table === 'user_external_calendars') return row.visibility === 'team';
  if (table !== 'external_calendar_events') return true;
  const calendar = row.user_external_calendar_id;
  return typeof calendar === 'string' && read('user_external_calendars', calendar)?.visibility === 'team';
};

/**
 * Colleagues in a member's other clinics see when the member is at work here, unless that is not shared. Colleagues who
 * belong to both clinics are left out: they have these hours already, and would see them again as work elsewhere.
 */
const hoursElsewhere = (inClinic: SyncBucket, row: AnyRow, read: ReadRow, people: People): SyncBucket[] => {
  const membership = read('user_organization_associations', String(row.organization_association_id));
  const userId = membership?.user_id;
  if (typeof userId !== 'string' || membership?.disabled_at || !people.sharesHours(userId)) return [];
  const elsewhere = people.clinicsOf(userId).filter((clinic) => clinic !== inClinic.scope);
  const audience = `${OUTSIDERS}${inClinic.scope}`;
  return elsewhere.map((scope) => ({ ...inClinic, scope, audience, without: ['organization_association_id'] }));
};

export const bucketsOf = (
  table: TableName,
  row: AnyRow,
  { read, find }: { read: ReadRow; find: FindRows },
  people: People,
): SyncBucket[] => {
  const { read: right, priority, shared } = describe(table);
  const bucket = (scope: string, audience: Audience = 'members'): SyncBucket => ({
    scope,
    audience,
    priority,
    year: yearOf(table, row, read),
  });
  const ownUserId = typeof row.user_id === 'string' ? row.user_id : row.owner_user_id;
  const own =
    typeof ownUserId === 'string' ? [bucket(userScope(ownUserId), table === 'user_bans' ? BAN : 'members')] : [];

  if (right === 'everyone') return [bucket(EVERYBODY)];
  if (right === 'user') return own;

  const clinic = clinicOf(read, table, row);
  if (clinic) {
    const audience = audienceOf(table, row, read, find);
    if (!audience) return [];
    // A row that two members may read lies in a bucket of each: a bucket for every pair of members would be too many.
    if (audience.includes('@')) {
      return audience.split('+').map((part) => ({ ...bucket(clinic, part), without: hiddenFrom(part, table) }));
    }
    const inClinic = bucket(clinic, audience);
    if (table === 'member_work_schedules') return [inClinic, ...hoursElsewhere(inClinic, row, read, people)];
    // A clinic and one's place in it stay known to those who may see nothing else of it any more.
    if (table === 'organizations') return [inClinic, ...people.usersOf(clinic).map((id) => bucket(userScope(id)))];
    return table === 'user_organization_associations' ? [inClinic, ...own] : [inClinic];
  }
  if (right === 'colleagues' || right === 'files') {
    if (typeof ownUserId !== 'string' || !isSharedWithColleagues(table, row, read)) return own;
    // A clinic keeps the names of those who treated its patients.
    const clinics = table === 'user_profiles' ? people.allClinicsOf(ownUserId) : people.clinicsOf(ownUserId);
    return [...own, ...clinics.map((id) => bucket(id))];
  }
  return shared && row.organization_id === null ? [bucket(EVERYBODY)] : [];
};
