/*
 * Turns a row of the documents query into the document that the explorer shows: `tooth_ids` leaves
 * the row and comes back parsed as `treatment_tooth_ids`, while the other columns pass unchanged.
 */
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import type { ToothId } from '../teeth/toothIds';
import type { createBuildPatientDocumentsQuery } from './createBuildPatientDocumentsQuery';
import type { ExplorerDocument } from './ExplorerDocument';

export type DocumentRow = RowOf<typeof createBuildPatientDocumentsQuery>;

export const decodeDocumentRow = ({ tooth_ids, ...row }: DocumentRow): ExplorerDocument => ({
  ...row,
  treatment_tooth_ids: parseJsonArray<ToothId>(tooth_ids),
});
