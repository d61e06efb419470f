/*
 * Carries out the job that makes disguised copies of clinics, and the one that removes them.
 * `make` checks disk space and the requester first, then creates the clinics and their people,
 * copies the rows in two passes and settles rights last. Ids and names follow from the job's
 * secret through `makeDisguise`, so a resumed job arrives at the same ids, and `clean` can work
 * out the copied clinics from the input alone. The people of a job are kept in `copiedPeopleOf`,
 * which both methods read.
 */
import { dirname } from 'node:path';
import { APP_COLLECTIONS, objectPathOf } from '@quorvelane/domain/fileCollections';
import type { CloneStage } from '@quorvelane/superadmin-db/clones';
import { deletePersona, shutOut } from '../auth/deletion/deletePersona.ts';
import { removeClinic } from '../auth/deletion/removeClinic.ts';
import { inSteps } from '../jobs/inSteps.ts';
import type { JobInWork, JobWork } from '../jobs/keepJobs.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import type { Services } from '../services.ts';
import { demandRoom } from '../store/demandRoom.ts';
import { syncLogOf } from '../store/syncLog.ts';
import { addPeople } from './addPeople.ts';
import { copiedPeopleOf } from './copiedPeople.ts';
import { drawPictures, type Picture } from './drawPictures.ts';
import { isClonable } from './isClonable.ts';
import { makeCopier } from './makeCopier.ts';
import { type Disguise, makeDisguise } from './makeDisguise.ts';
import { mayHaveCopies } from './mayHaveCopies.ts';

export type CloneInput = {
  organizationIds: string[];
  /** All that is made up follows from it, so that an interrupted copy goes on with the same ids and names. */
  secret: string;
};

/** The disk needs this many times the size of the copied rows: for tables, indexes and the log that devices read. */
const STORED_SIZE = 5;

/**
 * The cast checks nothing at run time: whoever queues the job has to supply this shape.
 */
const inputOf = ({ input }: JobInWork) => input as CloneInput;

const openCopy = ({ rows, store }: Services, sourceId: string, disguise: Disguise): void => {
  const id = disguise.id(sourceId);
  const source = rows.read('organizations', sourceId);
  // A resumed job finds the clinic already there and leaves it as it is, with its first creation
  // time.
  if (!source || rows.read('organizations', id)) return;
  const { country, timezone, locale, show_public_treatment_types } = source;
  const now = new Date().toISOString();
  // Only these four settings are taken from the source. Any other column has to be added here on
  // purpose, which keeps identifying details out of the copy.
  const kept = { country, timezone, locale, show_public_treatment_types };
  const own = { id, name: disguise.clinicName(sourceId), simulation: 'copy' } as const;
  store.transaction(() => rows.write('organizations', { ...kept, ...own, created_at: now, updated_at: now }));
};

/** The drawings as files of the copied clinic. */
const storePictures = async (
  { objects, rows, store }: Services,
  drawn: readonly Picture[],
  sourceId: string,
  disguise: Disguise,
): Promise<Picture[]> => {
  const spec = APP_COLLECTIONS.patient_document;
  const now = new Date().toISOString();
  const stored: Picture[] = [];
  for (const [index, { content, columns }] of drawn.entries()) {
    // The id depends on the clinic and the position in `drawn`, so the drawings must come in the
    // same order each time for a resumed job to meet its own files again.
    const id = disguise.id(`${sourceId} picture ${index}`);
    const owner = { id, organization_id: disguise.id(sourceId), owner_user_id: null };
    const { mime_type, size_bytes, upload_status } = columns;
    store.transaction(() =>
      rows.write('files', {
        ...owner,
        mime_type,
        size_bytes,
        upload_status,
        collection: spec.id,
        storage_provider: 'supabase',
        storage_bucket: spec.bucket,
        storage_path: objectPathOf(owner, spec),
        num_retries: 0,
        created_at: now,
        updated_at: now,
      }),
    );
    await objects.put(owner, content, 'image/png');
    // The copier gets the columns together with the id of this clinic's own file, so no two copied
    // clinics share one.
    stored.push({ content, columns: { ...columns, file_id: id } });
  }
  return stored;
};

/**
 * Makes disguised copies of clinics, and deletes them. The clinics' members go on working meanwhile: what they add
 * while the rows are copied is copied with the documents.
 */
export const cloneWork: JobWork = {
  make: async (services, job) => {
    const { accounts, rows, store } = services;
    const { organizationIds, secret } = inputOf(job);
    const log = syncLogOf(store);
    const disguise = makeDisguise(secret);
    const report = (stage: CloneStage, done: number, total: number) => job.report(stage, done, total);

    report('reading', 0, organizationIds.length);
    const sizes = organizationIds.map(log.sizeOf);
    // Here `rows` is the row count of one clinic and hides the `rows` of the services.
    const total = sizes.reduce((sum, { rows }) => sum + rows, 0);
    const bytes = sizes.reduce((sum, size) => sum + size.bytes, 0);

    report('checking', 0, organizationIds.length);
    // Asked before anything is written. Rows of 200 MB demand 1000 MB on the disk that holds the
    // database.
    await demandRoom(dirname(store.sqlite.name), bytes * STORED_SIZE);
    const email = accounts.findAccount({ id: job.requested_by })?.email;
    if (!email) throw new Error('Whoever asked for the copy has no address any more');
    // Checked when the job runs, not only when it was requested, so a right that was lost in
    // between counts.
    if (!mayHaveCopies(store, job.requested_by, organizationIds))
      throw new Error('It was asked for by a former operator');
    for (const id of organizationIds) {
      if (!isClonable(rows.read('organizations', id))) throw new Error('A clinic that was to be copied is gone');
    }

    for (const [index, organizationId] of organizationIds.entries()) {
      report('accounts', index, organizationIds.length);
      openCopy(services, organizationId, disguise);
      await addPeople(services, { jobId: job.id, organizationId, email, signal: job.signal }, disguise);
    }

    // Runs once for the rows and once more with the drawings. `drawn` is missing in the first
    // pass, so the copier then gets no pictures. Each pass reads the log anew, which is how it
    // meets rows that were added since the first.
    const copyRows = async (stage: CloneStage, drawn?: readonly Picture[]) => {
      let done = 0;
      for (const id of organizationIds) {
        const pictures = drawn && (await storePictures(services, drawn, id, disguise));
        const copy = makeCopier(services, id, disguise, pictures);
        await inSteps(store, job.signal, log.rowsOf(id), ({ table, rowId }) => {
          copy(table, rowId);
          done += 1;
          // `total` was measured at the start, while members go on adding rows. If it was 1000 and
          // the pass reaches row 1003, the report stays at 1000 of 1000.
          report(stage, Math.min(done, total), total);
        });
      }
    };
    await copyRows('writing');
    await copyRows('documents', await drawPictures(job.signal));

    // Comes after both passes, so that rights are resolved against the copied rows. People without
    // an address have no account and are skipped. The others are resolved for every clinic of the
    // job, in one transaction a person.
    for (const person of copiedPeopleOf(store).of(job.id)) {
      if (!person.email) continue;
      store.transaction(() => {
        for (const id of organizationIds) resolveRights(rows, person.user_id, disguise.id(id));
      });
    }
  },

  clean: async (services, job) => {
    const { organizationIds, secret } = inputOf(job);
    const disguise = makeDisguise(secret);
    const people = copiedPeopleOf(services.store);
    const copied = people.of(job.id);
    // Done for all the people before the deletions, which take many steps and can be interrupted.
    shutOut(
      services,
      copied.map(({ user_id }) => user_id),
    );
    // `removeClinic` must get the disguised id: the plain one is the real clinic.
    for (const id of organizationIds) await removeClinic(services, disguise.id(id), job.signal);
    for (const person of copied) {
      await deletePersona(services, person.user_id, job.signal);
      // Taken off the list only after the deletion, so a `clean` that was interrupted finds the
      // remaining people when it runs again.
      people.remove(person);
    }
  },
};
