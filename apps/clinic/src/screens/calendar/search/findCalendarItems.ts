import { foldText } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import { searchTermsOf } from '#/library/lists/paging/whereFound';
import { ORG_WIDE_CLOSURE_LABEL } from '#/records/appointments/block/calendarItem';
import type { CalendarItemKind } from '../items/calendarItemKinds';
import { findAppointments } from './findAppointments';
import type { FindNames } from './searchedNames';
import { idsLike, type SearchedWord, tellingWords, together } from './searchedWords';

export type CalendarSearch = {
  typed: string;
  organizationId: string;
  /** The clinic's, for phone numbers typed as they are dialled there. */
  country?: string | null;
  findNames: FindNames;
  /** The midnight with which today began. */
  today: string;
};

export type FoundItem = { kind: CalendarItemKind; id: string };

const isTaskLike = ({ word }: SearchedWord) => sql<boolean>`id in ${idsLike(word, 'todos')}`;

const isBlockedTimeLike = ({ word, names: { members } }: SearchedWord) =>
  anyHolds([
    sql`id in ${idsLike(word, 'member_blocked_times')}`,
    ...columnIn('member_id', members),
    ...(foldText(ORG_WIDE_CLOSURE_LABEL).includes(foldText(word)) ? [sql<boolean>`member_id is null`] : []),
  ]);

const isEventLike = ({ word, names: { users } }: SearchedWord) =>
  anyHolds([sql`id in ${idsLike(word, 'external_calendar_event_details')}`, ...columnIn('user_id', users)]);

/**
 * What the calendar has that every typed word has to do with: first what is today and later, the nearest first, then
 * what was before. Undefined when nothing is searched for.
 */
export const findCalendarItems = (
  { typed, organizationId, country, findNames, today }: CalendarSearch,
  { limit, offset }: { limit: number; offset: number },
): RawBuilder<FoundItem> | undefined => {
  const words = tellingWords(typed).map((word) => ({ word, names: findNames(word) }));
  if (words.length === 0) return undefined;
  // The first is what was typed, whose words are looked for one by one.
  const [, ...spellings] = searchTermsOf(typed, country);
  const appointments = findAppointments({ words, spellings, organizationId, today, limit: offset + limit });
  const dueAt = sql`coalesce(due_at, due_date)`;
  const others = [
    sql`select 'task' as kind, id, ${dueAt} as at, ${dueAt} < ${today} as is_past from todos
      where organization_id = ${organizationId} and ${dueAt} is not null and ${allHold(words.map(isTaskLike))}`,
    sql`select 'blocked' as kind, id, starts_at as at, ends_at < ${today} as is_past from member_blocked_times
      where organization_id = ${organizationId} and ${allHold(words.map(isBlockedTimeLike))}`,
    sql`select 'event' as kind, id, starts_at as at, ends_at < ${today} as is_past from external_calendar_events
      where user_id in (select user_id from user_organization_associations where organization_id = ${organizationId})
      and status is not 'cancelled' and ${allHold(words.map(isEventLike))}`,
  ];
  return sql<FoundItem>`with ${sql.join(appointments.tables)}
    select kind, id from (${together([...appointments.queries, ...others])})
    order by is_past, case when is_past then -julianday(at) else julianday(at) end, id
    limit ${limit} offset ${offset}`;
};
