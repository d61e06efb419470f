/*
 * Checks the order in which a service's name is chosen, by running the real queries on a test
 * database. Each test starts from the same four services, seeded so that the sources of a name
 * differ between two clinics, noor and amal. The tests cover the joins with one translation per
 * type, the joins that separate a clinic's translation from everybody's, and the subqueries for
 * treatments. Each compares both clinics side by side.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  translatedNameExpr,
  treatmentServiceNameExpr,
  treatmentTypeCustomizationRows,
  treatmentTypeCustomizationsByOrg,
  treatmentTypeNameExpr,
  treatmentTypeTranslationsByType,
  treatmentTypeTranslationsOwnAndGlobal,
} from './treatmentTypeNames';

let database: Awaited<ReturnType<typeof openTestDatabase>>;

/**
 * The arrays turn into comma-separated text inside the template: columns `a` and `b` give `(id,
 * a,b) VALUES (uuid(), ?,?)`. Names and values come from the same object, so their order matches.
 * Table and column names are not bound, so pass only fixed ones.
 */
const insert = (table: string, row: Record<string, string | null>) => {
  const names = Object.keys(row);
  return database.powersync.execute(
    `INSERT INTO ${table} (id, ${names}) VALUES (uuid(), ${names.map(() => '?')})`,
    Object.values(row),
  );
};

beforeEach(async () => {
  database = await openTestDatabase();
  for (const id of ['filling', 'crown', 'scaling', 'check']) {
    // The base name equals the id, so an id in a result shows that no other name was found. That
    // is the case for `check`, which gets no translation or customization.
    await database.powersync.execute('INSERT INTO treatment_types (id, name) VALUES (?, ?)', [id, id]);
  }
  // A null `organization_id` marks a translation for everybody; `crown` gets one of these and one
  // of noor's.
  const translate = (
    treatment_type_id: string,
    name: string,
    organization_id: string | null = null,
    locale = 'ar_SY',
  ) => insert('treatment_types_translations', { treatment_type_id, name, organization_id, locale });
  await translate('filling', 'حشوة');
  await translate('filling', 'Füllung', null, 'de');
  await translate('crown', 'تاج');
  await translate('crown', 'تلبيسة', 'noor');
  await translate('scaling', 'تقليح');
  const customize = (treatment_type_id: string, organization_id: string, name: string) =>
    insert('treatment_type_organization_customizations', { treatment_type_id, organization_id, name });
  await customize('filling', 'noor', 'حشوة ضوئية');
  // An empty name must count as none: noor falls back to the translation of `scaling`, while amal
  // has a name of its own.
  await customize('scaling', 'noor', '');
  await customize('scaling', 'amal', 'تنظيف');
});
afterEach(() => database.powersync.close());

const clinics = ['noor', 'amal'] as const;

it('takes the clinic’s name of a type, else its translation, else its base name', async () => {
  // `crown` is left out because this subquery groups by type alone and takes `max(name)` over
  // everybody's and noor's translations, so it can't tell the clinics apart.
  const namesIn = async (clinic: string) => {
    const rows = await database.db
      .selectFrom('treatment_types')
      .leftJoin(treatmentTypeTranslationsByType(database.db), (join) =>
        join.onRef('treatment_types_translations.treatment_type_id', '=', 'treatment_types.id'),
      )
      .leftJoin(treatmentTypeCustomizationsByOrg(database.db, { organizationId: clinic }), (join) =>
        join.onRef('treatment_type_organization_customizations.treatment_type_id', '=', 'treatment_types.id'),
      )
      .select(treatmentTypeNameExpr().as('name'))
      .where('treatment_types.id', '!=', 'crown')
      .orderBy('treatment_types.id')
      .execute();
    return rows.map(({ name }) => name);
  };
  // The rows are noor and amal; the columns follow the ids: check, filling, scaling.
  expect(await Promise.all(clinics.map(namesIn))).toEqual([
    ['check', 'حشوة ضوئية', 'تقليح'],
    ['check', 'حشوة', 'تنظيف'],
  ]);
});

it('prefers a clinic’s own translation, and shows it to no other clinic', async () => {
  // The clinic belongs in the join condition of `own`, which has a row per type and clinic. For
  // amal no own row matches, so the left join keeps `crown` and everybody's translation is used.
  const nameIn = async (clinic: string) => {
    const { own, global } = treatmentTypeTranslationsOwnAndGlobal(database.db);
    const row = await database.db
      .selectFrom('treatment_types')
      .leftJoin(own, (join) =>
        join
          .onRef('own_translation.treatment_type_id', '=', 'treatment_types.id')
          .on('own_translation.organization_id', '=', clinic),
      )
      .leftJoin(global, (join) =>
        join.onRef('treatment_types_translations.treatment_type_id', '=', 'treatment_types.id'),
      )
      .leftJoin(treatmentTypeCustomizationRows(database.db, clinic), (join) =>
        join.onRef('treatment_type_organization_customizations.treatment_type_id', '=', 'treatment_types.id'),
      )
      .select(translatedNameExpr().as('name'))
      .where('treatment_types.id', '=', 'crown')
      .executeTakeFirstOrThrow();
    return row.name;
  };
  expect(await Promise.all(clinics.map(nameIn))).toEqual(['تلبيسة', 'تاج']);
});

it('names the service of a treatment as the patient’s clinic does', async () => {
  const types = ['filling', 'crown', 'scaling', 'check', null];
  // Each patient has the clinic's name as id, so `patient_profile_id` later tells whose treatment
  // a row is.
  for (const clinic of clinics) {
    await database.powersync.execute('INSERT INTO patient_profiles (id, organization_id) VALUES (?, ?)', [
      clinic,
      clinic,
    ]);
    for (const treatment_type_id of types)
      await insert('treatments', { patient_profile_id: clinic, treatment_type_id });
  }
  const rows = await database.db
    .selectFrom('treatments')
    .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
    .select(['treatment_type_id', 'patient_profile_id', treatmentServiceNameExpr().as('name')])
    .execute();
  // The query sets no order, so rows are looked up by clinic and type. A missing row would give
  // undefined, which differs from the null expected for a treatment without a type.
  const namesIn = (clinic: string) =>
    types.map((type) => rows.find((row) => row.patient_profile_id === clinic && row.treatment_type_id === type)?.name);
  expect(clinics.map(namesIn)).toEqual([
    ['حشوة ضوئية', 'تلبيسة', 'تقليح', 'check', null],
    ['حشوة', 'تاج', 'تنظيف', 'check', null],
  ]);
});
