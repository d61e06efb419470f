import { classifyUserSearchTerm } from '@quorvelane/phone/userSearch';
import type { ClinicHit, DirectoryClinic, UserSummary } from '@quorvelane/superadmin-db/answers';
import type { Store } from '../store/store.ts';
import { isNotRemoved } from '../team/removedMemberships.ts';
import type { ClinicsInSight } from './clinicsInSight.ts';
import { findPeople, readPeople } from './findPeople.ts';
import { foldName, nameCondition } from './foldedNames.ts';

/** A list of more is no list that anybody reads; it would only be sent. */
const MOST_CLINICS = 300;

/** SQL condition for memberships of current owners. A clinic may have several. */
export const IS_OWNER = "disabled_at is null and instr(roles, 'owner') > 0";

/** SQL expression for the first owner of the clinic in a row of `organizations`. */
export const FIRST_OWNER = `(
  select user_id from user_organization_associations
  where organization_id = organizations.id and ${IS_OWNER} order by created_at, id limit 1
)`;

type ClinicRow = { id: string; name: string; city: string | null; owner: string | null };

/** Adds owner and city to clinics that share a name, so that people can tell them apart. */
const tellApart = (store: Store, clinics: readonly ClinicRow[]): ClinicHit[] => {
  const namesakes = new Map<string, number>();
  for (const { name } of clinics) namesakes.set(foldName(name), (namesakes.get(foldName(name)) ?? 0) + 1);
  const isShared = ({ name }: ClinicRow) => (namesakes.get(foldName(name)) ?? 0) > 1;
  const owners = new Map(
    readPeople(
      store,
      clinics.filter(isShared).flatMap(({ owner }) => owner ?? []),
    ).map(({ userId, firstName, lastName, email, phone }) => [
      userId,
      [firstName, lastName].filter(Boolean).join(' ') || email || phone,
    ]),
  );
  return clinics.map((clinic) => {
    const { id, name, city, owner } = clinic;
    const ownerName = owner && owners.get(owner);
    return isShared(clinic) ? { id, name, ...(ownerName && { ownerName }), ...(city && { city }) } : { id, name };
  });
};

const select = (
  store: Store,
  { ids }: ClinicsInSight,
  condition: string,
  values: readonly string[] = [],
): ClinicHit[] => {
  const inSight = ids ? 'id in (select value from json_each(?))' : 'true';
  const clinics = store.sqlite.prepare<unknown[], ClinicRow>(`
    select id, coalesce(name, '') as name, city, ${FIRST_OWNER} as owner from organizations
    where id in (
      select id from organizations where ${inSight} and ${condition} order by created_at desc limit ${MOST_CLINICS}
    )
    order by created_at desc
  `);
  return tellApart(store, clinics.all(...(ids ? [JSON.stringify(ids)] : []), ...values));
};

export const newestClinics = (store: Store, clinics: ClinicsInSight): ClinicHit[] => select(store, clinics, 'true');

type Condition = readonly [sql: string, values: readonly string[]];

type Options = {
  byName: boolean;
  /** Whose address or number finds their clinics. */
  by: 'owners' | 'members';
  /** Whether their names do, too. */
  byNameOfPeople?: boolean;
};

/** SQL condition for the clinics that somebody looks for by name, or by the whole address or number of their people. */
const conditionOf = (
  store: Store,
  term: string,
  { byName, by, byNameOfPeople = false }: Options,
): Condition | undefined => {
  const clinicsOf = (people: string) => `id in (
    select organization_id from user_organization_associations
    where ${people} and ${by === 'owners' ? IS_OWNER : isNotRemoved('user_organization_associations')}
  )`;
  if (classifyUserSearchTerm(term).kind === 'name') {
    if (!byName) return undefined;
    const [isNamed, words] = nameCondition(term);
    if (!byNameOfPeople) return [isNamed, words];
    const [isOfNamed] = nameCondition(term, 'user_id');
    return [`(${isNamed} or ${clinicsOf(isOfNamed)})`, [...words, ...words]];
  }
  const [person] = findPeople(store, term, { byName: false });
  return person && [clinicsOf('user_id = ?'), [person.userId]];
};

export const findClinics = (store: Store, clinics: ClinicsInSight, term: string, options: Options): ClinicHit[] => {
  const condition = conditionOf(store, term, options);
  return condition ? select(store, clinics, ...condition) : [];
};

type PageOptions = { term?: string; organizationId?: string; limit: number; offset: number };

type DirectoryRow = {
  id: string;
  name: string;
  simulation: string | null;
  owner: string | null;
  opener: string | null;
};

const fullName = ({ firstName, lastName }: Pick<UserSummary, 'firstName' | 'lastName'>) =>
  [firstName, lastName].filter(Boolean).join(' ') || null;

/** A page of the clinics in sight, the newest first. Who opened them is told only to those who see all. */
export const listDirectory = (
  store: Store,
  { ids }: ClinicsInSight,
  { term, organizationId, limit, offset }: PageOptions,
): DirectoryClinic[] => {
  const condition = term ? conditionOf(store, term, { byName: true, by: 'members' }) : (['true', []] as const);
  if (!condition) return [];
  const [sql, values] = condition;
  // Owner and opener are looked up only for the rows of the page.
  const rows = store.sqlite
    .prepare<unknown[], DirectoryRow>(`
      select id, coalesce(name, '') as name, simulation, ${FIRST_OWNER} as owner,
        (select onboarded_by from clinic_openings
         where organization_id = organizations.id and onboarded_by <> created_by) as opener
      from organizations
      where id in (
        select id from organizations
        where ${ids ? 'id in (select value from json_each(?))' : 'true'} and ${organizationId ? 'id = ?' : 'true'} and ${sql}
        order by created_at desc, id limit ? offset ?
      )
      order by created_at desc, id
    `)
    .all(...(ids ? [JSON.stringify(ids)] : []), ...(organizationId ? [organizationId] : []), ...values, limit, offset);
  const people = new Map(
    readPeople(store, [
      ...new Set(rows.flatMap(({ owner, opener }) => [owner, opener].filter((id) => id !== null))),
    ]).map((person) => [person.userId, { name: fullName(person) }]),
  );
  return rows.map(({ owner, opener, ...clinic }) => ({
    ...clinic,
    owner: people.get(owner ?? '') ?? null,
    onboardedBy: (!ids && people.get(opener ?? '')) || null,
  }));
};
