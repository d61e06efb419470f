import { stableId } from '../store/stableId.ts';
import type { Draft } from './draft.ts';
import { drawRadiograph } from './drawRadiograph.ts';
import type { Treatment } from './treatments.ts';

const RADIOGRAPHS = 24;
const REPORTS = 4;
const THUMBNAIL = { width: 220, height: 110 };

/** X-rays and some reports. Their files still wait on the tablet that took them; the thumbnails are there. */
export const addDocuments = (draft: Draft, treatments: readonly Treatment[]): void => {
  const { add, random, calendar, clinicId } = draft;

  const addDocument = (
    { id, patient, visits: [at = ''] }: Treatment,
    name: string,
    mime_type: string,
    image?: Buffer,
  ) => {
    const created_at = calendar.after(at, 5);
    const upload = {
      mime_type,
      size_bytes: random.whole(80_000, 900_000),
      upload_status: 'queued',
      num_retries: 0,
      upload_initiated_by_session_id: `demo-tablet-${clinicId}`,
      created_at,
    };
    const file_id = stableId('demo-file', id, name);
    add('files', {
      ...upload,
      id: file_id,
      organization_id: clinicId,
      collection: 'patient_document',
      storage_provider: 'supabase',
      storage_bucket: 'patient_documents',
      storage_path: `${clinicId}/patient_document/${file_id}`,
    });
    add('patient_documents', {
      ...upload,
      patient_profile_id: patient.id,
      treatment_id: id,
      file_id,
      name,
      upload_progress_percentage: 0,
      thumbnail_generation_status: image ? 'succeeded' : 'failed',
      taken_at: image ? at : null,
      ...(image && {
        thumbnail_base64: image.toString('base64'),
        thumbnail_mime_type: 'image/png',
        thumbnail_width: THUMBNAIL.width,
        thumbnail_height: THUMBNAIL.height,
      }),
    });
  };

  const latest = treatments.filter(({ visits }) => visits.length > 0).slice(-200);
  for (const treatment of random.some(latest, RADIOGRAPHS)) {
    const filled = random.some([...Array(28).keys()], random.whole(1, 6));
    const image = drawRadiograph(THUMBNAIL.width, THUMBNAIL.height, filled);
    addDocument(treatment, `بانوراما ${treatment.visits[0]?.slice(0, 10)}.png`, 'image/png', image);
  }
  for (const treatment of random.some(latest, REPORTS)) addDocument(treatment, 'تقرير المخبر.pdf', 'application/pdf');
};
