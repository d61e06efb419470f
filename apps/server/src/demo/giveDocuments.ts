import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import { documentRows, tabletOf } from '../sampleClinics/documents.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange, applyChanges } from '../sync/applyChange.ts';

/** So many files are made and stored at once: drawing takes the processor, storing the disk or the network. */
const AT_ONCE = 6;

/** Calls `work` for each, some at a time. */
const forEach = async <T>(items: readonly T[], work: (item: T) => Promise<void>) => {
  const left = items.values();
  const go = async () => {
    for (const item of left) await work(item);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, go));
};

type Recipients = {
  clinics: readonly string[];
  /** Gets documents of every kind. */
  patient: string;
};

/** Brings the files that wait on the clinics' tablets, with new ones for one patient: once for each database. */
export const giveDocuments = async (services: Services, { clinics, patient }: Recipients, now: Date): Promise<void> => {
  const { objects, rows, store } = services;
  if (store.remember('demo_documents', () => 'none') === 'given') return;
  // Imported late: only the first start draws anything.
  const { SERIES, enlargeRadiograph, listPapers, makeThumbnail, readLabReport } = await import('./makePapers.ts');

  const bring = async (clinicId: string) => {
    const session = { upload_initiated_by_session_id: tabletOf(clinicId), upload_status: 'queued' } as const;
    await forEach(rows.find('files', session), async (file) => {
      const findDocument = () => rows.find('patient_documents', { file_id: file.id })[0];
      const thumbnail = findDocument()?.thumbnail_base64;
      const content = await (thumbnail ? enlargeRadiograph(thumbnail) : readLabReport());
      await objects.put(file, content, file.mime_type ?? '');
      const document = findDocument();
      if (!document) return;
      // The document keeps its `updated_at`, since nobody has changed it.
      const row = { ...document, size_bytes: content.length, updated_at: document.created_at };
      applyChange(services, null, { table: 'patient_documents', id: document.id, row });
    });
  };

  const add = async () => {
    const owner = rows.read('patient_profiles', patient);
    if (!owner?.organization_id) return;
    const clinicId = owner.organization_id;
    const begun = rows
      .find('treatments', { patient_profile_id: patient })
      .flatMap(({ id, starts_at }) => (starts_at && starts_at <= now.toISOString() ? { id, starts_at } : []))
      .sort((a, b) => b.starts_at.localeCompare(a.starts_at));

    await forEach([...listPapers().entries()], async ([index, paper]) => {
      const { name, type, make, place, elsewhere, ...about } = paper;
      const treatment = about.treatment === undefined ? undefined : begun[about.treatment];
      const start = treatment ? Date.parse(treatment.starts_at) : now.getTime() - (about.daysAgo ?? 0) * DAY_MS;
      const added = start + (place === undefined ? 10 + index : 10) * MINUTE_MS;
      const at = (time: number) => new Date(Math.min(time, now.getTime())).toISOString();
      const content = await make();
      const isPicture = type.startsWith('image/');
      const { file, document } = documentRows(
        clinicId,
        stableId('demo-given-file', patient, name),
        {
          mime_type: type,
          size_bytes: content.length,
          // As the application dates photos that are taken in a row: the first is the newest.
          created_at: at(added - (place ?? 0)),
          upload_status: elsewhere ?? 'succeeded',
          ...(elsewhere === 'failed' && { upload_error: 'no answer', num_retries: 8 }),
        },
        {
          patient_profile_id: patient,
          treatment_id: treatment?.id ?? null,
          name,
          thumbnail_generation_status: isPicture ? 'succeeded' : 'failed',
          taken_at: isPicture ? at(added - (SERIES.length - (place ?? 0)) * (MINUTE_MS / 3)) : null,
          ...(isPicture && (await makeThumbnail(content))),
        },
      );
      if (!elsewhere) await objects.put(file, content, type);
      applyChanges(services, null, [
        { table: 'files', id: file.id, row: file },
        { table: 'patient_documents', id: stableId('demo-given-document', patient, name), row: document },
      ]);
    });
  };

  try {
    for (const clinicId of clinics) await bring(clinicId);
    await add();
    store.transaction(() => store.replace('demo_documents', 'given'));
  } catch (error) {
    // A bucket that can't be reached must not keep the clinic closed; the next start tries again.
    reportFailure('Storing the documents of the demonstration', error);
  }
};
