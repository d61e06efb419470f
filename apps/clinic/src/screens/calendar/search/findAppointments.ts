import { type RawBuilder, sql } from 'kysely';
import { allHold } from '#/library/data/allHold';
import { anyHolds } from '#/library/data/anyHolds';
import { columnIn } from '#/library/data/columnIn';
import { embedSql } from '#/library/data/embedSql';
import { getMatchingPlacesQuery } from '#/library/data/search/searchTables';
import { PHONE_NUMBERS_BEGIN } from '#/records/patients/patientsLike';
import { TREATMENT_ID } from '#/records/treatments/list/treatmentOrderColumns';
import { type Condition, idsLike, type SearchedWord, unionAll } from './searchedWords';

const placesWhere = (condition: RawBuilder<unknown>) => sql`select place from appointment_places where ${condition}`;

const placesOfPatients = (term: string) => placesWhere(sql`patient_profile_id in ${idsLike(term, 'patient_profiles')}`);

/** The rowids of the appointments that match a word, except by their doctor or chair, which would match too many. */
const placesLike = ({ word, names: { services } }: SearchedWord) =>
  unionAll([
    sql`select * from ${embedSql(...getMatchingPlacesQuery(word, 'patient_appointments'))}`,
    placesWhere(sql`treatment_id in ${idsLike(word, 'treatments')}`),
    ...(PHONE_NUMBERS_BEGIN.test(word) ? [] : [placesOfPatients(word)]),
    ...columnIn('treatment_type_id', services).map((isOfService) =>
      placesWhere(sql`treatment_id in (select ${TREATMENT_ID} from treatments where ${isOfService})`),
    ),
  ]);

const isOfClinic = (organizationId: string): Condition => sql`coalesce(
  (select organization_id from patient_profiles where id = patient_profile_id),
  (select organization_id from user_organization_associations where id = assigned_organization_member_id)
) = ${organizationId}`;

/**
 * Up to this many matches are read and then sorted. If there are more, the appointments are read in the calendar's
 * order until enough of them match.
 */
const FEW = sql.lit(300);
const ARE_FEW = sql`(select count(*) from found) <= ${FEW}`;

type Options = {
  words: readonly SearchedWord[];
  /** Other spellings of the whole text, as a patient's name may be written. */
  spellings: readonly string[];
  /** The ids of the patients whose number or whole name was typed. */
  called: RawBuilder<unknown>;
  organizationId: string;
  today: string;
  limit: number;
};

/**
 * The queries of the appointments that match every word, and the tables that they read. Only rowids are compared, which
 * every index holds. So however many appointments a word finds, only the rows that are shown are read.
 */
export const findAppointments = ({ words, spellings, called, organizationId, today, limit }: Options) => {
  const sets = [...words.map(placesLike), ...(spellings.length > 0 ? [unionAll(spellings.map(placesOfPatients))] : [])];
  const nameOf = (index: number) => sql.raw(`places_${index}`);
  const tables = sets.map((places, index) => sql`${nameOf(index)}(place) as materialized (${places})`);
  const isOfSpelling = sets.slice(words.length).map(() => sql<boolean>`+place in ${nameOf(words.length)}`);

  const isSimilar = sql`exists (select 1 from places_called)`;

  /** Reads appointments in the order of time; past ones latest first. */
  const inOrder = (
    isPast: boolean,
    bound: RawBuilder<unknown>,
    isFound: Condition,
    isOfNamed = 0,
  ) => sql`select * from (
    select 'appointment' as kind, id, starts_at as at, ${sql.lit(Number(isPast))} as is_past,
      ${sql.lit(isOfNamed)} as is_of_named, ${isSimilar} as is_similar from appointment_places
    where starts_at ${sql.raw(isPast ? '<' : '>=')} ${bound} and ${isFound} and ${isOfClinic(organizationId)}
    order by starts_at ${sql.raw(isPast ? 'desc' : 'asc')} limit ${limit})`;

  const ofAllWords = words.map((_, index) => sql<boolean>`place in ${nameOf(index)}`).slice(1);
  const found = unionAll([
    sql`select place from ${nameOf(0)} where ${allHold(ofAllWords)}`,
    ...isOfSpelling.map(() => sql`select place from ${nameOf(words.length)}`),
  ]);
  // The index in the calendar's order has doctors and chairs too.
  const ofNamed = words.map(({ names: { chairs, members } }) => [
    ...columnIn('assigned_chair_id', chairs),
    ...columnIn('assigned_organization_member_id', members),
  ]);
  const isOfNamed =
    ofNamed.flat().length > 0 &&
    allHold([
      ...ofNamed.map((conditions, index) => anyHolds([...conditions, sql`+place in ${nameOf(index)}`])),
      sql`+place not in found`,
      sql`+place not in places_called`,
    ]);
  // A bound on the sorted column lets SQLite stop at once; any other condition would be checked for every appointment.
  const unless = (isEnough: RawBuilder<unknown>, nothing: string) =>
    sql`iif(${isEnough}, ${sql.lit(nothing)}, ${today})`;
  // Appointments that match only by doctor or chair come last, and aren't read if the page is full without them.
  const isFull = sql`(select count(*) from (
    select distinct found.place from found cross join appointment_places as item on item.place = found.place
    where ${isOfClinic(organizationId)} limit ${limit})) = ${limit}`;
  return {
    tables: [
      ...tables,
      sql`places_called(place) as materialized (
        ${placesWhere(sql`patient_profile_id in ${called} and ${isOfClinic(organizationId)}`)})`,
      sql`found(place) as materialized (select * from (${found}) where place not in places_called)`,
    ],
    queries: [
      sql`select 'appointment' as kind, id, starts_at as at, starts_at < ${today} as is_past, 0 as is_of_named,
        0 as is_similar from appointment_places where place in places_called`,
      inOrder(false, unless(ARE_FEW, 'z'), sql`+place in found`),
      inOrder(true, unless(ARE_FEW, ''), sql`+place in found`),
      sql`select 'appointment' as kind, id, starts_at as at, starts_at < ${today} as is_past, 0 as is_of_named,
        ${isSimilar} as is_similar from appointment_places
        where place in (select place from found limit iif(${ARE_FEW}, -1, 0)) and ${isOfClinic(organizationId)}`,
      ...(isOfNamed
        ? [false, true].map((isPast) => inOrder(isPast, unless(isFull, isPast ? '' : 'z'), isOfNamed, 1))
        : []),
    ],
  };
};
