import { APP_COLLECTIONS, objectPathOf } from '@quorvelane/domain/fileCollections';
import type { StoredRow } from '@quorvelane/domain/tables';
import { type Draft, type Drafting, idMadeAt } from './draft.ts';
import { encodePng, makeRadiographs } from './drawRadiograph.ts';
import type { Random } from './random.ts';
import type { Treatment } from './treatments.ts';

const RADIOGRAPHS = 24;
const REPORTS = 4;

/** On a large office's devices they weigh more than all else. */
const RADIOGRAPHS_OF_YEARS = 20_000;
const RADIOGRAPHS_OF_REGULAR = 300;
/** Drawing each one would take longer than all the rest. */
const DRAWINGS = 50;

const THUMBNAIL = { width: 220, height: 110, shades: 24 };
const thumbnails = makeRadiographs(THUMBNAIL);
/** The places that are filled in an X-ray, given the pixels of its thumbnail. */
export const { findFilled } = thumbnails;

const drawThumbnail = ({ random }: Draft, grain?: Random) =>
  encodePng(THUMBNAIL, thumbnails.draw(random.some([...Array(28).keys()], random.whole(1, 6)), grain));

/** The made-up tablet with which a clinic takes its pictures. `giveDocuments` uploads those that still wait on it. */
export const tabletOf = (clinicId: string): string => `demo-tablet-${clinicId}`;
/** A made-up device that was lost before it uploaded its files. */
const lostDeviceOf = (clinicId: string) => `demo-lost-${clinicId}`;

type UploadColumn = 'upload_status' | 'upload_error' | 'num_retries' | 'upload_initiated_by_session_id';
type Upload = Partial<Pick<StoredRow<'files'>, UploadColumn>> & {
  mime_type: string;
  size_bytes: number;
  created_at: string;
};

/** The rows of a new document and its file; `upload` is what both say. */
export const documentRows = (
  clinicId: string,
  file_id: string,
  upload: Upload,
  document: Partial<StoredRow<'patient_documents'>>,
) => {
  const collection = APP_COLLECTIONS.patient_document;
  const owner = { id: file_id, organization_id: clinicId, owner_user_id: null };
  const both = {
    upload_status: 'queued' as const,
    num_retries: 0,
    upload_initiated_by_session_id: tabletOf(clinicId),
    updated_at: upload.created_at,
    ...upload,
  };
  return {
    file: {
      ...both,
      ...owner,
      collection: collection.id,
      storage_provider: 'supabase',
      storage_bucket: collection.bucket,
      storage_path: objectPathOf(owner, collection),
    },
    document: { ...both, upload_progress_percentage: 0, file_id, ...document },
  };
};

type Paper = { name: string; mime_type: string; image?: Buffer; isLost?: boolean };

const addDocument = (
  { add, random, calendar, clinicId }: Draft,
  { id, patient, visits: [at = ''] }: Treatment,
  { name, mime_type, image, isLost }: Paper,
) => {
  const created_at = calendar.after(at, 5);
  const { file, document } = documentRows(
    clinicId,
    idMadeAt(created_at, 'demo-file', id, name),
    {
      mime_type,
      size_bytes: random.whole(80_000, 900_000),
      created_at,
      ...(isLost && { upload_initiated_by_session_id: lostDeviceOf(clinicId) }),
    },
    {
      patient_profile_id: patient.id,
      treatment_id: id,
      name,
      thumbnail_generation_status: image ? 'succeeded' : 'failed',
      taken_at: image ? at : null,
      ...(image && {
        thumbnail_base64: image.toString('base64'),
        thumbnail_mime_type: 'image/png',
        thumbnail_width: THUMBNAIL.width,
        thumbnail_height: THUMBNAIL.height,
      }),
    },
  );
  add('files', file);
  add('patient_documents', document);
};

const nameOf = ({ visits }: Treatment) => `بانوراما ${visits[0]?.slice(0, 10)}`;

/** X-rays and some reports. */
export const addDocuments = (draft: Draft, treatments: readonly Treatment[]): void => {
  const { random } = draft;
  const latest = treatments.filter(({ visits }) => visits.length > 0).slice(-200);
  for (const treatment of random.some(latest, RADIOGRAPHS)) {
    const name = `${nameOf(treatment)}.png`;
    addDocument(draft, treatment, { name, mime_type: 'image/png', image: drawThumbnail(draft) });
  }
  for (const treatment of random.some(latest, REPORTS)) {
    addDocument(draft, treatment, { name: 'تقرير المخبر.pdf', mime_type: 'application/pdf' });
  }
};

/** X-rays of all years, many of them of the patient who has come most often. Only that patient's can be opened. */
export function* addYearsOfRadiographs(clinic: Draft, treatments: readonly Treatment[]): Drafting {
  const draft = { ...clinic, random: clinic.aside };
  const drawings = Array.from({ length: DRAWINGS }, () => drawThumbnail(draft, draft.random));
  const treated = treatments.filter(({ visits }) => visits.length > 0);
  const [regular] = treated.toSorted((a, b) => b.patient.treatments.length - a.patient.treatments.length);
  const isOfRegular = ({ patient }: Treatment) => patient === regular?.patient;

  function* addSpread(among: readonly Treatment[], count: number, isLost: boolean): Drafting {
    for (let index = 0; index < count; index++) {
      const treatment = among[Math.floor((index * among.length) / count)] as Treatment;
      const name = `${nameOf(treatment)} (${index + 1}).png`;
      addDocument(draft, treatment, { name, mime_type: 'image/png', image: drawings[index % DRAWINGS], isLost });
      yield;
    }
  }
  yield* addSpread(treated.filter(isOfRegular), RADIOGRAPHS_OF_REGULAR, false);
  yield* addSpread(
    treated.filter((treatment) => !isOfRegular(treatment)),
    RADIOGRAPHS_OF_YEARS - RADIOGRAPHS_OF_REGULAR,
    true,
  );
}
