import type { StoredRow } from '@quorvelane/domain/tables';

/** Kinds of clinics that were made to be shown, and are deleted automatically. */
const SHOWN: readonly unknown[] = ['copy', 'app_review'];

export const isClonable = (clinic: Pick<StoredRow<'organizations'>, 'simulation'> | undefined): boolean =>
  clinic !== undefined && !SHOWN.includes(clinic.simulation);
