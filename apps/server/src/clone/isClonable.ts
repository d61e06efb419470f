import type { StoredRow } from '@quorvelane/domain/tables';

/** Kinds of clinics that are made for showing, and go by themselves. */
const SHOWN: readonly unknown[] = ['copy', 'app_review'];

export const isClonable = (clinic: Pick<StoredRow<'organizations'>, 'simulation'> | undefined): boolean =>
  clinic !== undefined && !SHOWN.includes(clinic.simulation);
