import { classifyUserSearchTerm } from '@quorvelane/phone/userSearch';
import type { ClinicHit } from '@quorvelane/superadmin-db/answers';
import type { Store } from '../store/store.ts';
import { isNotRemoved } from '../team/removedMemberships.ts';
import type { ClinicsInSight } from './clinicsInSight.ts';
import { findPeople, readPeople } from './findPeople.ts';
import { foldName, nameCondition } from './foldedNames.ts';

/** A list of more is no list that anybody reads; it would only be sent. */
const MOST_CLINICS = 300;

/** Holds for memberships of those who own their clinic now. A clinic may have several. */
export const IS_OWNER = "disabled_at is null and instr(roles, 'owner') > 0";

/** The first owner of the clinic of that row. */
export const FIRST_OWNER = `(
  select user_id from user_organization_associations
  where organization_id = organizations.id and ${IS_OWNER} order by created_at, id limit 1
)`;

type ClinicRow = { id: string; name: string; city: string | null; owner: string | null };

/** Clinics that nobody could tell apart by their names also say whose they are, and where. */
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

type Options = {
  byName: boolean;
  /** Whose address or number leads to their clinics. */
  by: 'owners' | 'members';
};

/** The clinics in sight that somebody looks for by name, or by the whole address or number of their people. */
export const findClinics = (
  store: Store,
  clinics: ClinicsInSight,
  term: string,
  { byName, by }: Options,
): ClinicHit[] => {
  const { kind } = classifyUserSearchTerm(term);
  if (kind === 'name') return byName ? select(store, clinics, ...nameCondition(term)) : [];
  const [person] = findPeople(store, term, { byName: false });
  if (!person) return [];
  const isTheirs = `id in (
    select organization_id from user_organization_associations 
    where user_id = ? and ${by === 'owners' ? IS_OWNER : isNotRemoved('user_organization_associations')}
  )`;
  return select(store, clinics, isTheirs, [person.userId]);
};
