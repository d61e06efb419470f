import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { ToothId } from '../teeth/toothIds';

/**
 * A document as lists and the viewer take it, with the treatment that it belongs to. Its thumbnail is missing: that is
 * large, and only read for cells in the viewport (`thumbnailStore`).
 */
export type ExplorerDocument = Omit<ClinicDatabase['patient_documents'], 'thumbnail_base64'> & {
  treatment_name: string | null;
  treatment_assigned_member_id: string | null;
  treatment_tooth_ids: ToothId[];
};
