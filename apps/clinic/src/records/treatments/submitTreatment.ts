import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { changesSince } from '#/components/forms/changesSince';
import { saveLinks } from '#/library/data/saveLinks';
import { type ColumnValues, type EditedColumns, storedColumns } from '#/library/data/storedColumns';
import { createLogger } from '#/library/logging/createLogger';
import { renewConversions } from '#/records/money/renewConversions';
import { createId } from '#/utils/createId';
import { readAmount, readNumber } from '#/utils/evaluateExpression';
import { storedText } from '#/utils/storedText';
import { UserFacingError } from '#/utils/UserFacingError';
import { timeOf } from './status/treatmentStatus';

const logger = createLogger('submitTreatment');

/** Dates are compared as text, so all are stored in the same format. */
const storedDate = (date: string | null | undefined): string | null => {
  const time = timeOf(date);
  return time === undefined ? date || null : new Date(time).toISOString();
};

const DATES = { starts_at: storedDate, ends_at: storedDate } satisfies EditedColumns<'treatments'>;

/** The columns that the form edits. */
export const TREATMENT_COLUMNS = {
  ...DATES,
  treatment_type_id: storedText,
  notes: storedText,
  amount: readAmount,
  currency: storedText,
  assigned_organization_member_id: storedText,
  assigned_organization_member_profit_share: readNumber,
  assigned_organization_member_expense_share: readNumber,
} satisfies EditedColumns<'treatments'>;

/** Missing values are not written; null empties the column. */
export type TreatmentValues = { id?: string | null } & ColumnValues<typeof TREATMENT_COLUMNS> & {
    /** The labels and teeth that the treatment then has; missing means none. */
    label_ids?: readonly string[] | null;
    involved_teeth?: readonly string[] | null;
  };

type Options = {
  values: TreatmentValues;
  /** The patient of a new treatment. */
  patientId: string;
  /** The labels and teeth that the form was opened with. */
  initialLabelIds: readonly string[];
  initialToothIds: readonly string[];
  /**
   * The dates that the form was opened with. A date that is the same is not written; one that is missing is emptied.
   */
  initialDates?: ColumnValues<typeof DATES>;
  /** The price of the new treatment's service, if it applies to each tooth from now on. */
  adoptToothPricing?: { customizationId: string } | null;
  /** Keeps an existing treatment's price and shares. */
  keepFinancials?: boolean;
};

export const TREATMENT_GONE_ERROR = 'لم تُحفظ التعديلات: حُذفت هذه المعالجة في هذه الأثناء، أو لم تعد متاحة لك.';

const changesOf = ({
  values,
  initialDates,
  keepFinancials,
}: Pick<Options, 'values' | 'initialDates' | 'keepFinancials'>) => {
  const columns = storedColumns(TREATMENT_COLUMNS, values);
  if (keepFinancials) for (const name of TREATMENT_FINANCIAL_COLUMNS) delete columns[name];
  if (!initialDates) return columns;
  const { starts_at, ends_at, ...others } = columns;
  return { ...others, ...changesSince(storedColumns(DATES, initialDates), { starts_at, ends_at }) };
};

/** Saves a treatment with its teeth and labels: everything or nothing. */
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
        ...storedColumns(TREATMENT_COLUMNS, values),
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
      const stored = await transaction
        .selectFrom('treatments')
        .select(['id', 'amount', 'currency'])
        .where('id', '=', treatmentId)
        .executeTakeFirst();
      if (!stored) throw new UserFacingError(TREATMENT_GONE_ERROR);
      await transaction
        .updateTable('treatments')
        .set({ ...changesOf({ values, initialDates, keepFinancials }), updated_at: now })
        .where('id', '=', treatmentId)
        .execute();
      await renewConversions(transaction, 'treatments', [stored]);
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

/** Only logs a failure, because the treatment is saved already. */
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
