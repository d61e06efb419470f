import { foldText } from '@quorvelane/domain/arabic';
import { type RawBuilder, sql } from 'kysely';
import { anyOf } from '../../../library/data/anyOf';
import { embedSql } from '../../../library/data/embedSql';
import { getMatchingIdsQuery, getMatchingPlacesQuery } from '../../../library/data/search/searchTables';
import { searchWords } from '../../../library/data/search/searchWords';
import { searchTermsOf } from '../../../library/lists/paging/whereFound';
import { ORG_WIDE_CLOSURE_LABEL } from '../../../records/appointments/block/calendarItem';
import { TREATMENT_ID } from '../../../records/treatments/list/treatmentOrderColumns';
import type { CalendarItemKind } from '../items/calendarItemKinds';
import type { FindNames, NamedLike } from './searchedNames';

type Condition = RawBuilder<boolean>;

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

const idsLike = (word: string, table: string) => embedSql(...getMatchingIdsQuery(word, table));

const placesWhere = (condition: RawBuilder<unknown>) => sql`select place from appointment_places where ${condition}`;

const placesOfPatients = (term: string) => placesWhere(sql`patient_profile_id in ${idsLike(term, 'patient_profiles')}`);

type Named = { word: string; names: NamedLike };

/** Half of all words begin with it. */
const ARTICLE = 'ال';
const MOST_PHONE_NUMBERS_BEGIN = /^\p{N}{1,3}$/u;

/** The words that tell something: neither a title nor one of which the second letter is still to be typed. */
export const tellingWords = (typed: string) => [
  ...new Set(searchWords(typed).filter((word) => (word.length > 1 && word !== ARTICLE) || /\p{N}/u.test(word))),
];

/** Where the appointments stand that have to do with a word, their doctors and chairs aside: those have too many. */
const placesLike = ({ word, names: { services } }: Named) => [
  sql`select * from ${embedSql(...getMatchingPlacesQuery(word, 'patient_appointments'))}`,
  placesWhere(sql`treatment_id in ${idsLike(word, 'treatments')}`),
  ...(MOST_PHONE_NUMBERS_BEGIN.test(word) ? [] : [placesOfPatients(word)]),
  ...(services.length > 0
    ? [
        // The date leads to the index that holds all of this.
        placesWhere(sql`treatment_id in (select ${TREATMENT_ID} from treatments
          where created_at > '' and +treatment_type_id in (${sql.join(services)}))`),
      ]
    : []),
];

/** As `unionAll` of the query builder, for any number of queries. */
const together = (queries: readonly RawBuilder<unknown>[]) => sql.join(queries, sql` union all `);

const isAmong = (column: string, ids: readonly string[]): Condition[] =>
  ids.length > 0 ? [sql`${sql.ref(column)} in (${sql.join(ids)})`] : [];

const taskConditions = (words: readonly Named[]): Condition[] =>
  words.map(({ word }) => sql`id in ${idsLike(word, 'todos')}`);

const blockedTimeConditions = (words: readonly Named[]): Condition[] =>
  words.map(({ word, names: { members } }) =>
    anyOf([
      sql`id in ${idsLike(word, 'member_blocked_times')}`,
      ...isAmong('member_id', members),
      ...(foldText(ORG_WIDE_CLOSURE_LABEL).includes(foldText(word)) ? [sql<boolean>`member_id is null`] : []),
    ]),
  );

const eventConditions = (words: readonly Named[]): Condition[] =>
  words.map(({ word, names: { users } }) =>
    anyOf([sql`id in ${idsLike(word, 'external_calendar_event_details')}`, ...isAmong('user_id', users)]),
  );

const every = (conditions: readonly Condition[]) => sql<boolean>`(${sql.join(conditions, sql` and `)})`;

/**
 * What the calendar has that every typed word has to do with: first what is today and later, the nearest first, then
 * what was before. Undefined when nothing is searched for.
 *
 * The places of the appointments found for each word are compared, and the newest of what they have in common is looked
 * up in the order of the calendar. So even a word that nobody has is answered at once.
 */
export const findCalendarItems = (
  { typed, organizationId, country, findNames, today }: CalendarSearch,
  { limit, offset }: { limit: number; offset: number },
): RawBuilder<FoundItem> | undefined => {
  const words: Named[] = tellingWords(typed).map((word) => ({ word, names: findNames(word) }));
  if (words.length === 0) return undefined;

  // The typed words themselves are looked for one by one: what is left are other ways to write the whole.
  const spellings = searchTermsOf(typed, country).slice(1);
  const found = words.map((one) => together(placesLike(one)));
  const tables = [...found, ...(spellings.length > 0 ? [together(spellings.map(placesOfPatients))] : [])].map(
    (places, index) => sql`${sql.raw(`found_${index}`)}(place) as materialized (${places})`,
  );
  const isIn = (index: number) => sql<boolean>`+place in ${sql.raw(`found_${index}`)}`;
  const isFound = anyOf([
    every(
      words.map(({ names: { chairs, members } }, index) =>
        anyOf([
          ...isAmong('assigned_chair_id', chairs),
          ...isAmong('assigned_organization_member_id', members),
          isIn(index),
        ]),
      ),
    ),
    ...(spellings.length > 0 ? [isIn(found.length)] : []),
  ]);
  const isOfClinic = sql`coalesce(
    (select organization_id from patient_profiles where id = patient_profile_id),
    (select organization_id from user_organization_associations where id = assigned_organization_member_id)
  ) = ${organizationId}`;

  const last = offset + limit;
  const appointments = (isPast: boolean) => sql`select * from (
    select 'appointment' as kind, id, starts_at as at, ${sql.lit(Number(isPast))} as is_past from appointment_places
    where ${isPast ? sql`starts_at < ${today}` : sql`starts_at >= ${today}`} and ${isFound} and ${isOfClinic}
    order by starts_at ${sql.raw(isPast ? 'desc' : 'asc')} limit ${last})`;
  const others = [
    sql`select 'task' as kind, id, coalesce(due_at, due_date) as at, coalesce(due_at, due_date) < ${today} as is_past
      from todos where organization_id = ${organizationId} and coalesce(due_at, due_date) is not null
      and ${every(taskConditions(words))}`,
    sql`select 'blocked' as kind, id, starts_at as at, coalesce(ends_at, starts_at) < ${today} as is_past
      from member_blocked_times where organization_id = ${organizationId} and ${every(blockedTimeConditions(words))}`,
    sql`select 'event' as kind, id, starts_at as at, coalesce(ends_at, starts_at) < ${today} as is_past
      from external_calendar_events where status is not 'cancelled' and user_id in (
        select user_id from user_organization_associations where organization_id = ${organizationId})
      and ${every(eventConditions(words))}`,
  ];
  return sql<FoundItem>`with ${sql.join(tables)}
    select kind, id from (${together([appointments(false), appointments(true), ...others])})
    order by is_past, case when is_past then -julianday(at) else julianday(at) end, id
    limit ${limit} offset ${offset}`;
};
