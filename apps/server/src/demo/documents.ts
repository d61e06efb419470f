/*
 * Adds made-up patient documents to a clinic's draft, either a few on the latest treatments or
 * twenty thousand over all years. Both ways end in addDocument, which adds a file and the patient
 * document that points to it. Treatments without visits are filtered out first, since names and
 * times come from the first visit.
 */
import { stableId } from '../store/stableId.ts';
import type { Draft } from './draft.ts';
import { drawRadiograph } from './drawRadiograph.ts';
import type { Random } from './random.ts';
import type { Treatment } from './treatments.ts';

const RADIOGRAPHS = 24;
const REPORTS = 4;
const THUMBNAIL = { width: 220, height: 110 };

/** On a large office's devices they weigh more than all else. */
const RADIOGRAPHS_OF_YEARS = 20_000;
const RADIOGRAPHS_OF_REGULAR = 300;
/** Drawing each one would take longer than all the rest. */
const DRAWINGS = 50;

/**
 * The numbers drawn lie between 0 and 27. They come from the `random` of the draft that is passed,
 * so the caller decides which sequence moves on.
 */
const drawThumbnail = ({ random }: Draft, grain?: Random) =>
  drawRadiograph(THUMBNAIL.width, THUMBNAIL.height, random.some([...Array(28).keys()], random.whole(1, 6)), grain);

/** The file still waits on the tablet that took it; the thumbnail is there. */
const addDocument = (
  { add, random, calendar, clinicId }: Draft,
  { id, patient, visits: [at = ''] }: Treatment,
  name: string,
  mime_type: string,
  image?: Buffer,
) => {
  const created_at = calendar.after(at, 5);
  // Spread into both rows, so that file and document agree on type, size and state.
  const upload = {
    mime_type,
    size_bytes: random.whole(80_000, 900_000),
    upload_status: 'queued',
    num_retries: 0,
    upload_initiated_by_session_id: `demo-tablet-${clinicId}`,
    created_at,
  };
  // Two documents of one treatment need different names, or their files would get the same id.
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

const nameOf = ({ visits }: Treatment) => `بانوراما ${visits[0]?.slice(0, 10)}`;

/** X-rays and some reports. */
export const addDocuments = (draft: Draft, treatments: readonly Treatment[]): void => {
  const { random } = draft;
  // The last 200 in the order given, or all if there are fewer: they are the latest only when the
  // caller passes the oldest first.
  const latest = treatments.filter(({ visits }) => visits.length > 0).slice(-200);
  for (const treatment of random.some(latest, RADIOGRAPHS)) {
    addDocument(draft, treatment, `${nameOf(treatment)}.png`, 'image/png', drawThumbnail(draft));
  }
  for (const treatment of random.some(latest, REPORTS)) {
    addDocument(draft, treatment, 'تقرير المخبر.pdf', 'application/pdf');
  }
};

/** X-rays of all years, many of them of the patient who has come most often. */
export const addYearsOfRadiographs = (clinic: Draft, treatments: readonly Treatment[]): void => {
  // All draws below use `aside`, so the main sequence goes on as if no X-ray had been made. The
  // copy still adds to the same rows.
  const draft = { ...clinic, random: clinic.aside };
  const drawings = Array.from({ length: DRAWINGS }, () => drawThumbnail(draft, draft.random));
  const treated = treatments.filter(({ visits }) => visits.length > 0);
  const [regular] = treated.toSorted((a, b) => b.patient.treatments.length - a.patient.treatments.length);
  const isOfRegular = ({ patient }: Treatment) => patient === regular?.patient;

  const addSpread = (among: readonly Treatment[], count: number) => {
    for (let index = 0; index < count; index++) {
      // Spreads evenly: of 1,000 treatments, 300 documents take those at 0, 3, 6 and so on up to
      // 996. With only 100 treatments each would get three in a row, which the number in the name
      // tells apart. `among` must not be empty.
      const treatment = among[Math.floor((index * among.length) / count)] as Treatment;
      const name = `${nameOf(treatment)} (${index + 1}).png`;
      addDocument(draft, treatment, name, 'image/png', drawings[index % DRAWINGS]);
      // Both rows of the document are in, so this is a point where rows may be written instead of
      // growing to 40,000.
      draft.endOfStory();
    }
  };
  addSpread(treated.filter(isOfRegular), RADIOGRAPHS_OF_REGULAR);
  addSpread(
    treated.filter((treatment) => !isOfRegular(treatment)),
    RADIOGRAPHS_OF_YEARS - RADIOGRAPHS_OF_REGULAR,
  );
};
