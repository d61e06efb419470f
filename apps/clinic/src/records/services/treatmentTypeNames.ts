import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { arabicLikeContains } from '#/library/data/search/arabicLikeContains';

/**
 * The name of a treatment type is the clinic's own, else the translated one, else its base name. An empty name
 * counts as none. Left-join the subqueries of this file to `treatment_types`; they have the aliases that the name
 * expressions need.
 */

type Database = Pick<Kysely<ClinicDatabase>, 'selectFrom'>;

const LOCALE = 'ar_SY';

/** `locale: null` includes all languages. */
type TranslationOptions = { locale?: string | null; withDetails?: boolean };

/** One translated name per type, be it a clinic's or everybody's. */
export const treatmentTypeTranslationsByTypeQuery = (
  db: Database,
  { locale = LOCALE, withDetails = false }: TranslationOptions = {},
) =>
  db
    .selectFrom('treatment_types_translations')
    .select(({ fn }) => ['treatment_type_id', fn.max('name').as('name')])
    .$if(withDetails, (query) =>
      query.select(({ fn }) => [fn.max('locale').as('locale'), fn.max('updated_at').as('updated_at')]),
    )
    .$if(locale !== null, (query) => query.where('locale', '=', locale))
    .groupBy('treatment_type_id');

export const treatmentTypeTranslationsByType = (db: Database, options?: TranslationOptions) =>
  treatmentTypeTranslationsByTypeQuery(db, options).as('treatment_types_translations');

/**
 * Each clinic's own translations, to be joined by type and clinic, and everybody's, to be joined by type; for
 * `translatedNameExpr`.
 */
export const treatmentTypeTranslationsOwnAndGlobal = (db: Database, locale = LOCALE) => {
  const translations = db
    .selectFrom('treatment_types_translations')
    .select(({ fn }) => ['treatment_type_id', fn.max('name').as('name')])
    .where('locale', '=', locale)
    .groupBy('treatment_type_id');
  return {
    own: translations
      .select('organization_id')
      .where('organization_id', 'is not', null)
      .groupBy('organization_id')
      .as('own_translation'),
    global: translations.where('organization_id', 'is', null).as('treatment_types_translations'),
  };
};

/**
 * Two offline devices may both have added a row for a service, until the server merges them. The oldest counts: beside
 * `min`, SQLite returns the other columns of that very row.
 */
const OLDEST = sql<string>`min(created_at)`.as('oldest');

type CustomizationOptions = { organizationId?: string | null; withCategory?: boolean };

/** The clinics' own names; with a clinic given, joined by type alone. */
export const treatmentTypeCustomizationsByOrg = (
  db: Database,
  { organizationId = null, withCategory = false }: CustomizationOptions = {},
) =>
  db
    .selectFrom('treatment_type_organization_customizations')
    .select(['treatment_type_id', 'organization_id', 'name', OLDEST])
    .$if(withCategory, (query) => query.select('category_id'))
    .$if(organizationId !== null, (query) => query.where('organization_id', '=', organizationId))
    .groupBy(['treatment_type_id', 'organization_id'])
    .as('treatment_type_organization_customizations');

/** A clinic's own values for its treatment types, one row each. */
export const treatmentTypeCustomizationRows = (db: Database, organizationId: string) =>
  db
    .selectFrom('treatment_type_organization_customizations')
    .selectAll()
    .select(OLDEST)
    .where('organization_id', '=', organizationId)
    .groupBy('treatment_type_id')
    .as('treatment_type_organization_customizations');

const firstNonEmpty = (...columns: string[]): RawBuilder<string | null> =>
  sql`coalesce(${sql.join(columns.map((column) => sql`nullif(${sql.ref(column)}, '')`))})`;

/** The name where `treatmentTypeTranslationsByType` is joined. */
export const treatmentTypeNameExpr = () =>
  firstNonEmpty(
    'treatment_type_organization_customizations.name',
    'treatment_types_translations.name',
    'treatment_types.name',
  );

/** The name where both of `treatmentTypeTranslationsOwnAndGlobal` are joined. */
export const translatedNameExpr = () =>
  firstNonEmpty(
    'treatment_type_organization_customizations.name',
    'own_translation.name',
    'treatment_types_translations.name',
    'treatment_types.name',
  );

/**
 * The same name for a few treatments, by a subquery for each: the joins above would first read all names that the
 * clinic gave its services. Needs `treatments` and the `patient_profiles` of their patients.
 */
export const treatmentServiceNameExpr = (): RawBuilder<string | null> => {
  const ofType = sql`treatment_type_id = treatments.treatment_type_id`;
  const translation = (isWhose: RawBuilder<unknown>) => sql`(select max(name) from treatment_types_translations
    where ${ofType} and locale = ${LOCALE} and ${isWhose})`;
  return sql`coalesce(
    nullif((select name from treatment_type_organization_customizations
      where ${ofType} and organization_id = patient_profiles.organization_id order by created_at limit 1), ''),
    nullif(${translation(sql`organization_id = patient_profiles.organization_id`)}, ''),
    nullif(${translation(sql`organization_id is null`)}, ''),
    nullif((select name from treatment_types where id = treatments.treatment_type_id), ''))`;
};

/** The treatment types with what `translatedNameExpr` needs, for one clinic. */
export const treatmentTypesOfClinic = (db: Database, organizationId: string) => {
  const { own, global } = treatmentTypeTranslationsOwnAndGlobal(db);
  return db
    .selectFrom('treatment_types')
    .leftJoin(own, (join) =>
      join
        .onRef('own_translation.treatment_type_id', '=', 'treatment_types.id')
        .on('own_translation.organization_id', '=', organizationId),
    )
    .leftJoin(global, 'treatment_types_translations.treatment_type_id', 'treatment_types.id')
    .leftJoin(
      treatmentTypeCustomizationsByOrg(db, { organizationId }),
      'treatment_type_organization_customizations.treatment_type_id',
      'treatment_types.id',
    );
};

/** The treatment types whose name, as the clinic sees it, holds a typed word. */
export const treatmentTypesNamedLike = (db: Database, organizationId: string, word: string) =>
  treatmentTypesOfClinic(db, organizationId)
    .where(arabicLikeContains(translatedNameExpr(), word))
    .select('treatment_types.id');
