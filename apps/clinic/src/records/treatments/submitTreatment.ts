import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { saveLinks } from '../../library/data/saveLinks';
import { createLogger } from '../../library/logging/createLogger';
import { createId } from '../../utils/createId';
import { UserFacingError } from '../../utils/UserFacingError';
import { timeOf } from './status/treatmentStatus';

const logger = createLogger('submitTreatment');

const TEXTS = ['treatment_type_id', 'notes', 'assigned_organization_member_id'] as const;
const DATES = ['starts_at', 'ends_at'] as const;

type Column = (typeof TEXTS | typeof DATES | typeof TREATMENT_FINANCIAL_COLUMNS)[number];

/** What is missing is not written; null empties the column. */
export type TreatmentValues = { id?: string | null } & Partial<Pick<StoredRow<'treatments'>, Column>> & {
    /** The treatment has these labels and teeth afterwards, also when there are none. */
    label_ids?: readonly string[] | null;
    involved_teeth?: readonly string[] | null;
  };

type Dates = Partial<Pick<StoredRow<'treatments'>, (typeof DATES)[number]>>;

type Options = {
  values: TreatmentValues;
  /** Whose new treatment it is. */
  patientId: string;
  /** The labels and teeth that the form was opened with. */
  initialLabelIds: readonly string[];
  initialToothIds: readonly string[];
  /** The dates that the form was opened with: one that is the same is not written, one that is missing is emptied. */
  initialDates?: Dates;
  /** The price of the new treatment's service, which is for each tooth from now on. */
  adoptToothPricing?: { customizationId: string } | null;
  /** Leaves an existing treatment's price and shares as they are. */
  keepFinancials?: boolean;
};

export const TREATMENT_GONE_ERROR = 'لم تُحفظ التعديلات: حُذفت هذه المعالجة في هذه الأثناء، أو لم تعد متاحة لك.';

const isSameMoment = (one: string | null | undefined, other: string | null | undefined): boolean =>
  (one || null) === (other || null) || (timeOf(one) !== undefined && timeOf(one) === timeOf(other));

/** Instants are compared as text, so they are all stored in one form. */
const storedDate = (date: string): string => {
  const time = timeOf(date);
  return time === undefined ? date : new Date(time).toISOString();
};

const datesOf = (values: TreatmentValues, initial: Dates | undefined): Dates =>
  Object.fromEntries(
    DATES.filter((name) => (initial ? !isSameMoment(values[name], initial[name]) : values[name] !== undefined)).map(
      (name) => [name, values[name] ? storedDate(values[name]) : null],
    ),
  );

const columnsOf = (values: TreatmentValues, names: readonly Column[]) =>
  Object.fromEntries(
    names.filter((name) => values[name] !== undefined).map((name) => [name, values[name] === '' ? null : values[name]]),
  );

/** Saves a treatment with its teeth and labels: all of it, or nothing. */
export const submitTreatment = async (
  db: Kysely<ClinicDatabase>,
  {
    values,
    patientId,
    initialLabelIds,
    initialToothIds,
    initialDates,
    adoptToothPricing,
    keepFinancials = false,
  }: Options,
): Promise<{ treatmentId: string }> => {
  const isNew = !values.id;
  const treatmentId = values.id || createId();
  const now = new Date().toISOString();

  await db.transaction().execute(async (transaction) => {
    if (isNew) {
      const row = {
        ...columnsOf(values, [...TEXTS, ...TREATMENT_FINANCIAL_COLUMNS]),
        ...datesOf(values, undefined),
        id: treatmentId,
        patient_profile_id: patientId,
        created_at: now,
        updated_at: now,
      };
      await transaction
        .insertInto('treatments')
        .values(row as StoredRow<'treatments'>)
        .execute();
    } else {
      const stored = transaction.selectFrom('treatments').select('id').where('id', '=', treatmentId);
      if (!(await stored.executeTakeFirst())) throw new UserFacingError(TREATMENT_GONE_ERROR);
      await transaction
        .updateTable('treatments')
        .set({
          ...columnsOf(values, keepFinancials ? TEXTS : [...TEXTS, ...TREATMENT_FINANCIAL_COLUMNS]),
          ...datesOf(values, initialDates),
          updated_at: now,
        })
        .where('id', '=', treatmentId)
        .execute();
    }
    await saveLinks(
      transaction,
      { table: 'treatment_label_associations', owner: 'treatment_id', thing: 'treatment_label_id' },
      { ownerId: treatmentId, before: initialLabelIds, after: values.label_ids ?? [], now },
    );
    await saveLinks(
      transaction,
      { table: 'treatment_tooth_associations', owner: 'treatment_id', thing: 'tooth_id' },
      { ownerId: treatmentId, before: initialToothIds, after: values.involved_teeth ?? [], now },
    );
  });

  if (isNew && adoptToothPricing) await priceByTooth(db, adoptToothPricing.customizationId);
  return { treatmentId };
};

/** The treatment is saved already: it does not fail with this. */
const priceByTooth = async (db: Kysely<ClinicDatabase>, customizationId: string) => {
  try {
    await db
      .updateTable('treatment_type_organization_customizations')
      .set({ unit: 'tooth', updated_at: new Date().toISOString() })
      .where('id', '=', customizationId)
      .execute();
  } catch (error) {
    logger.error('Failed to switch the service to per-tooth pricing', error);
  }
};
