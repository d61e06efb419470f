import { changesSince } from '#/components/forms/changesSince';
import { storedColumns } from '#/library/data/storedColumns';
import { TREATMENT_COLUMNS, type TreatmentValues } from '../submitTreatment';

/** The values of the treatment form. Only a stored treatment has an `id`. */
export type TreatmentRecord = TreatmentValues;

/** The share that applies if none is stored. */
export const DEFAULT_PROFIT_SHARE = 1;

/** The initial values for a new treatment. */
export const newTreatment = (doctorId: string | null): TreatmentRecord => ({
  starts_at: new Date().toISOString(),
  assigned_organization_member_id: doctorId,
  currency: '',
  label_ids: [],
  involved_teeth: [],
});

/** The columns that differ from the initial values. */
export const treatmentChanges = (opened: TreatmentRecord, values: TreatmentRecord): TreatmentRecord =>
  changesSince(storedColumns(TREATMENT_COLUMNS, opened), storedColumns(TREATMENT_COLUMNS, values), [
    ['starts_at', 'ends_at'],
    ['amount', 'currency'],
  ]);
