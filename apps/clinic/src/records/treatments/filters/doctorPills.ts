import { listOrNull, valuesAfter } from '#/library/lists/selections';

export const DOCTOR_PREFIX = 'doctor.';
export const NO_DOCTOR_VALUE = `${DOCTOR_PREFIX}__none__`;

export const pillSelectionFromDoctors = (ids: readonly (string | null)[] | null) =>
  (ids ?? []).map((id) => (id === null ? NO_DOCTOR_VALUE : DOCTOR_PREFIX + id));

/** Returns null if nothing is selected. A null in the list stands for treatments without a doctor. */
export const doctorsFromPillSelection = (selection: readonly string[]) =>
  listOrNull(valuesAfter(DOCTOR_PREFIX, selection).map((id) => (DOCTOR_PREFIX + id === NO_DOCTOR_VALUE ? null : id)));
