import { TREATMENT_STATUS_LABELS, TREATMENT_STATUS_VALUES, type TreatmentStatus } from './treatmentStatus';

/** Distinguishes statuses from the other values in a row of pills. */
export const STATUS_PREFIX = 'status.';

type Options = { prefix?: string; label?: string };

/** The treatment statuses as a group of `QuickActionPills`. */
export const treatmentStatusPillGroup = ({ prefix = STATUS_PREFIX, label = 'حالة المعالجة' }: Options = {}) => ({
  kind: 'group' as const,
  label,
  textLabel: label,
  hasClearItem: true,
  items: TREATMENT_STATUS_VALUES.map((status) => ({ value: prefix + status, label: TREATMENT_STATUS_LABELS[status] })),
});

/** Returns null if no status is selected. */
export const statusesFromPillSelection = (
  selection: readonly unknown[],
  prefix = STATUS_PREFIX,
): TreatmentStatus[] | null => {
  const statuses = TREATMENT_STATUS_VALUES.filter((status) => selection.includes(prefix + status));
  return statuses.length > 0 ? statuses : null;
};

export const pillSelectionFromStatuses = (statuses: readonly TreatmentStatus[] | null, prefix = STATUS_PREFIX) =>
  (statuses ?? []).map((status) => prefix + status);
