import { type RawBuilder, sql } from 'kysely';
import { anyOf } from '../../../library/data/anyOf';
import { embedSql } from '../../../library/data/embedSql';
import { getMatchingPlacesQuery } from '../../../library/data/search/searchTables';
import { TREATMENT_ID } from '../../../records/treatments/list/treatmentOrderColumns';
import { type Condition, every, idsLike, isAmong, type SearchedWord, together } from './searchedWords';

const PHONE_NUMBERS_BEGIN = /^\p{N}{1,3}$/u;

const placesWhere = (condition: RawBuilder<unknown>) => sql`select place from appointment_places where ${condition}`;

const placesOfPatients = (term: string) => placesWhere(sql`patient_profile_id in ${idsLike(term, 'patient_profiles')}`);

/** Where the appointments stand that have to do with a word, their doctors and chairs aside: those have too many. */
const placesLike = ({ word, names: { services } }: SearchedWord) =>
  together([
    sql`select * from ${embedSql(...getMatchingPlacesQuery(word, 'patient_appointments'))}`,
    placesWhere(sql`treatment_id in ${idsLike(word, 'treatments')}`),
    ...(PHONE_NUMBERS_BEGIN.test(word) ? [] : [placesOfPatients(word)]),
    ...isAmong('treatment_type_id', services).map((isOfService) =>
      placesWhere(sql`treatment_id in (select ${TREATMENT_ID} from treatments where ${isOfService})`),
    ),
  ]);

const isOfClinic = (organizationId: string): Condition => sql`coalesce(
  (select organization_id from patient_profiles where id = patient_profile_id),
  (select organization_id from user_organization_associations where id = assigned_organization_member_id)
) = ${organizationId}`;

/** So many are read one by one; more are looked for in the order of the calendar, until there are enough. */
const FEW = sql.lit(300);
const ARE_FEW = sql`(select count(*) from found) <= ${FEW}`;

type Options = {
  words: readonly SearchedWord[];
  /** Other ways to write all of them, as the name of one patient. */
  spellings: readonly string[];
  organizationId: string;
  today: string;
  limit: number;
};

/**
 * The queries of the appointments that every word has to do with, and the tables that they read. Only places are
 * compared, which indexes know: whatever a word finds, or if nobody has it, just the rows that are shown are read.
 */
export const findAppointments = ({ words, spellings, organizationId, today, limit }: Options) => {
  const sets = [...words.map(placesLike), ...(spellings.length > 0 ? [together(spellings.map(placesOfPatients))] : [])];
  const nameOf = (index: number) => sql.raw(`places_${index}`);
  const tables = sets.map((places, index) => sql`${nameOf(index)}(place) as materialized (${places})`);
  const isOfSpelling = sets.slice(words.length).map(() => sql<boolean>`+place in ${nameOf(words.length)}`);

  /** Past ones come latest first. */
  const inOrder = (isPast: boolean, bound: RawBuilder<unknown>, isFound: Condition) => sql`select * from (
    select 'appointment' as kind, id, starts_at as at, ${sql.lit(Number(isPast))} as is_past from appointment_places
    where starts_at ${sql.raw(isPast ? '<' : '>=')} ${bound} and ${isFound} and ${isOfClinic(organizationId)}
    order by starts_at ${sql.raw(isPast ? 'desc' : 'asc')} limit ${limit})`;

  // The order of the calendar knows doctors and chairs too.
  const ofNamed = words.map(({ names: { chairs, members } }) => [
    ...isAmong('assigned_chair_id', chairs),
    ...isAmong('assigned_organization_member_id', members),
  ]);
  if (ofNamed.flat().length > 0) {
    const ofWords = ofNamed.map((conditions, index) => anyOf([...conditions, sql`+place in ${nameOf(index)}`]));
    const isFound = anyOf([every(ofWords), ...isOfSpelling]);
    return { tables, queries: [false, true].map((isPast) => inOrder(isPast, sql`${today}`, isFound)) };
  }

  const ofAllWords = words.map((_, index) => sql<boolean>`place in ${nameOf(index)}`).slice(1);
  const found = together([
    sql`select place from ${nameOf(0)} where ${ofAllWords.length > 0 ? every(ofAllWords) : sql`true`}`,
    ...isOfSpelling.map(() => sql`select place from ${nameOf(words.length)}`),
  ]);
  // A bound that nothing lies beyond ends the search at once, while a condition would be asked of each appointment.
  const unlessFew = (nothing: string) => sql`iif(${ARE_FEW}, ${sql.lit(nothing)}, ${today})`;
  return {
    tables: [...tables, sql`found(place) as materialized (${found})`],
    queries: [
      inOrder(false, unlessFew('z'), sql`+place in found`),
      inOrder(true, unlessFew(''), sql`+place in found`),
      sql`select 'appointment' as kind, id, starts_at as at, starts_at < ${today} as is_past from appointment_places
        where place in (select place from found limit iif(${ARE_FEW}, -1, 0)) and ${isOfClinic(organizationId)}`,
    ],
  };
};
