import { TREATMENT_STATUS_LABELS, TREATMENT_STATUSES, type TreatmentStatus } from './treatmentStatus';

/** Tells the statuses apart from the other choices of a row of pills. */
export const STATUS_PREFIX = 'status.';

type Options = { prefix?: string; label?: string };

/** A group of `QuickActionPills`. */
export const treatmentStatusPillGroup = ({ prefix = STATUS_PREFIX, label = 'حالة المعالجة' }: Options = {}) => ({
  kind: 'group' as const,
  label,
  textLabel: label,
  hasClearItem: true,
  items: TREATMENT_STATUSES.map((status) => ({ value: prefix + status, label: TREATMENT_STATUS_LABELS[status] })),
});

/** Null when none is chosen. */
export const statusesFromPillSelection = (
  selection: readonly unknown[],
  prefix = STATUS_PREFIX,
): TreatmentStatus[] | null => {
  const statuses = TREATMENT_STATUSES.filter((status) => selection.includes(prefix + status));
  return statuses.length > 0 ? statuses : null;
};

export const pillSelectionFromStatuses = (statuses: readonly TreatmentStatus[] | null, prefix = STATUS_PREFIX) =>
  (statuses ?? []).map((status) => prefix + status);
