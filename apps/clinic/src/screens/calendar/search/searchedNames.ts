import { foldText } from '@quorvelane/domain/arabic';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { translatedNameExpr, treatmentTypesOfClinic } from '#/records/services/treatmentTypeNames';

type Kind = 'member' | 'chair' | 'service';
type SearchedName = { kind: Kind; id: string; user_id: string | null; name: string | null };

/**
 * The names of members, chairs and services, each of which hundreds of appointments share. They are few, so they are
 * searched in memory, and a word that matches none of them costs no query.
 */
export const createBuildSearchedNamesQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) => {
    const kind = (name: Kind) => sql<Kind>`${sql.lit(name)}`.as('kind');
    const nobody = sql<string | null>`null`.as('user_id');
    return db
      .selectFrom('user_organization_associations as member')
      .innerJoin('user_profiles as person', 'person.user_id', 'member.user_id')
      .where('member.organization_id', '=', organizationId)
      .select([
        kind('member'),
        'member.id',
        'member.user_id',
        sql<string | null>`coalesce(person.first_name, '') || ' ' || coalesce(person.last_name, '')`.as('name'),
      ])
      .unionAll(
        db
          .selectFrom('chairs')
          .where('organization_id', '=', organizationId)
          .select([kind('chair'), 'id', nobody, 'name']),
      )
      .unionAll(
        treatmentTypesOfClinic(db, organizationId).select([
          kind('service'),
          'treatment_types.id',
          nobody,
          translatedNameExpr().as('name'),
        ]),
      );
  },
);

/** The ids of all whose names contain a word. */
export type NamedLike = Record<'members' | 'users' | 'chairs' | 'services', string[]>;
export type FindNames = (word: string) => NamedLike;

export const findNamesAmong = (rows: readonly SearchedName[]): FindNames => {
  const names = rows.map((row) => ({ ...row, name: ` ${foldText(row.name ?? '')}` }));
  return (word) => {
    // A number must match from its beginning: "3" is not in "13".
    const folded = /^\p{N}/u.test(word) ? ` ${foldText(word)}` : foldText(word);
    const found = names.filter(({ name }) => name.includes(folded));
    const idsOf = (wanted: Kind) => found.flatMap(({ kind, id }) => (kind === wanted ? id : []));
    return {
      members: idsOf('member'),
      users: found.flatMap(({ user_id }) => user_id ?? []),
      chairs: idsOf('chair'),
      services: idsOf('service'),
    };
  };
};
