import { HIDDEN_DIFF_FIELDS } from '@quorvelane/domain/auditEntries';
import type { TableName } from '@quorvelane/domain/tables';
import { type Audience, audienceOf, type FindRows, hiddenFrom, mayRead, type Viewer } from '../rights/readRights.ts';
import type { AnyRow } from '../store/anyRow.ts';
import type { ReadRow } from '../store/clinicOf.ts';

/** Who could have the row on the device before the change, and after it. An entry is for those who could both times. */
export type EntryAudience = { before: Audience; after: Audience };

/** The audience of an entry when nobody knows any more whose row it was: those who may read everything. */
export const EVERYTHING = 'everything';
/** The audience of updates that nobody made by hand: they stay recorded, but are shown to nobody. */
const NO_NEWS = 'no_news';

type Lookup = { read: ReadRow; find: FindRows };
type Version = { row: AnyRow; lookup: Lookup };

/** The audience without those who would see nothing of the change: prices that are hidden from them, for example. */
const audienceOfVersion = (table: TableName, { row, lookup }: Version, changed?: readonly string[]): Audience => {
  const audience = audienceOf(table, row, lookup.read, lookup.find);
  if (!audience) return EVERYTHING;
  const parts = audience.split('+').filter((part) => {
    const hidden = changed && hiddenFrom(part, table);
    return !hidden || hidden.length === 0 || changed.some((column) => !hidden.includes(column));
  });
  return parts.toSorted().join('+');
};

export const audienceOfEntry = (
  table: TableName,
  before: Version | undefined,
  after: Version | undefined,
  changed: readonly string[] | undefined,
): EntryAudience => {
  const news = changed?.filter((column) => !HIDDEN_DIFF_FIELDS.has(column));
  if (news?.length === 0) return { before: NO_NEWS, after: NO_NEWS };
  const [first, last] = [before, after].map((version) => version && audienceOfVersion(table, version, news));
  const known = first ?? last ?? EVERYTHING;
  return { before: known, after: last ?? known };
};

/** Whether the reader sees the entry; `readsEverything` is asked for entries without an audience of their own. */
export const mayReadEntry = ({ before, after }: EntryAudience, viewer: Viewer, readsEverything: boolean): boolean =>
  (before === after ? [after] : [before, after]).every((audience) => {
    if (audience === NO_NEWS) return false;
    return audience === EVERYTHING ? readsEverything : mayRead(audience, viewer);
  });

/** The columns of an entry's row that the reader's device did not get, before or after the change. */
export const hiddenInEntry = ({ before, after }: EntryAudience, table: TableName, viewer: Viewer): string[] => {
  // `metadata` holds the permissions that an invitation gives. Once it is accepted, they are a member's, and only those
  // who may read members' permissions still get them.
  if (table === 'user_organization_invites') return viewer.may('team_member_permissions.read') ? [] : ['metadata'];
  return [before, after].flatMap((audience) => {
    const [first = [], ...others] = audience
      .split('+')
      .filter((part) => part !== EVERYTHING && mayRead(part, viewer))
      .map((part) => hiddenFrom(part, table));
    return first.filter((column) => others.every((hidden) => hidden.includes(column)));
  });
};
