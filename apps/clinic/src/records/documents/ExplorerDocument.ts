import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { ToothId } from '../teeth/toothIds';

/** What is drawn of a document beside its name lies in a column of its own, and only what is in sight reads it. */
type Thumbnail = 'thumbnail_base64';

/** A document as lists and the viewer take it, with the treatment that it belongs to. */
export type ExplorerDocument = Omit<ClinicDatabase['patient_documents'], Thumbnail> & {
  treatment_name: string | null;
  treatment_assigned_member_id: string | null;
  treatment_tooth_ids: ToothId[];
};
