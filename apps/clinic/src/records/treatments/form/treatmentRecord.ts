import { changesSince } from '#/components/forms/changesSince';
import { storedColumns } from '#/library/data/storedColumns';
import { TREATMENT_COLUMNS, type TreatmentValues } from '../submitTreatment';

/** What the form edits of a treatment: with an `id`, of one that is stored. */
export type TreatmentRecord = TreatmentValues;

/** Of a treatment that has none stored. */
export const DEFAULT_PROFIT_SHARE = 1;

/** What the form of a new treatment begins with. */
export const newTreatment = (doctorId: string | null): TreatmentRecord => ({
  starts_at: new Date().toISOString(),
  assigned_organization_member_id: doctorId,
  currency: '',
  label_ids: [],
  involved_teeth: [],
});

/** The columns that differ from what the form was opened with. */
export const treatmentChanges = (opened: TreatmentRecord, values: TreatmentRecord): TreatmentRecord =>
  changesSince(storedColumns(TREATMENT_COLUMNS, opened), storedColumns(TREATMENT_COLUMNS, values), [
    ['starts_at', 'ends_at'],
    ['amount', 'currency'],
  ]);
