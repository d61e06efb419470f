import { foldText } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import { searchTermsOf } from '#/library/lists/paging/whereFound';
import { ORG_WIDE_CLOSURE_LABEL } from '#/records/appointments/block/calendarItem';
import { patientsCalled } from '#/records/patients/patientsLike';
import type { CalendarItemKind } from '../items/calendarItemKinds';
import { findAppointments } from './findAppointments';
import type { FindNames } from './searchedNames';
import { idsLike, type SearchedWord, tellingWords, unionAll } from './searchedWords';

export type CalendarSearch = {
  typed: string;
  organizationId: string;
  /** The clinic's country, for phone numbers typed as they are dialled there. */
  country?: string | null;
  findNames: FindNames;
  /** Today's midnight. */
  today: string;
};

export type FoundItem = {
  kind: CalendarItemKind;
  id: string;
  /** 1 if the item was found only by the name of its doctor or chair. */
  is_of_named: number;
  /** 1 if it is another patient's appointment than of those whose number or whole name was typed. */
  is_similar?: number;
};

const isTaskLike = ({ word }: SearchedWord) => sql<boolean>`id in ${idsLike(word, 'todos')}`;

const isBlockedFor = ({ word }: SearchedWord) =>
  anyHolds([
    sql`id in ${idsLike(word, 'member_blocked_times')}`,
    ...(foldText(ORG_WIDE_CLOSURE_LABEL).includes(foldText(word)) ? [sql<boolean>`member_id is null`] : []),
  ]);

const isEventCalled = ({ word }: SearchedWord) =>
  sql<boolean>`id in ${idsLike(word, 'external_calendar_event_details')}`;

/**
 * The query of the items that match every typed word: today's and coming ones first, the nearest on top, then past
 * ones. If a patient's whole name or number was typed, appointments of others who are called similarly follow after
 * those. Items that match only by the name of their doctor or chair come last, since there are many. Undefined when
 * nothing is searched for.
 */
export const findCalendarItems = (
  { typed, organizationId, country, findNames, today }: CalendarSearch,
  { limit, offset }: { limit: number; offset: number },
): RawBuilder<FoundItem> | undefined => {
  const words = tellingWords(typed).map((word) => ({ word, names: findNames(word) }));
  if (words.length === 0) return undefined;
  // The first term is the typed text itself, whose words are searched one by one.
  const [, ...spellings] = searchTermsOf(typed, country);
  const appointments = findAppointments({
    words,
    spellings,
    called: patientsCalled(typed, country),
    organizationId,
    today,
    limit: offset + limit,
  });
  const dueAt = sql`coalesce(due_at, due_date)`;
  const isNamed = (isLike: (word: SearchedWord) => RawBuilder<boolean>, column: string, kind: 'members' | 'users') =>
    allHold(words.map((word) => anyHolds([isLike(word), ...columnIn(column, word.names[kind])])));
  const others = [
    sql`select 'task' as kind, id, ${dueAt} as at, ${dueAt} < ${today} as is_past, 0 as is_of_named, 0 as is_similar
      from todos
      where organization_id = ${organizationId} and ${dueAt} is not null and ${allHold(words.map(isTaskLike))}`,
    sql`select 'blocked' as kind, id, starts_at as at, ends_at < ${today} as is_past,
      not ${allHold(words.map(isBlockedFor))} as is_of_named, 0 as is_similar from member_blocked_times
      where organization_id = ${organizationId} and ${isNamed(isBlockedFor, 'member_id', 'members')}`,
    sql`select 'event' as kind, id, starts_at as at, ends_at < ${today} as is_past,
      not ${allHold(words.map(isEventCalled))} as is_of_named, 0 as is_similar from external_calendar_events
      where user_id in (select user_id from user_organization_associations where organization_id = ${organizationId})
      and status is not 'cancelled' and ${isNamed(isEventCalled, 'user_id', 'users')}`,
  ];
  return sql<FoundItem>`with ${sql.join(appointments.tables)}
    select kind, id, is_of_named, is_similar from (${unionAll([...appointments.queries, ...others])})
    order by is_of_named, is_similar, is_past, case when is_past then -julianday(at) else julianday(at) end, id
    limit ${limit} offset ${offset}`;
};
