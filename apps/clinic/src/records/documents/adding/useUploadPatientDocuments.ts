/*
 * Adds files to a patient's documents, and tells screens which files are still on their way.
 * `upload` enters the files in a list shared by the whole application, then has
 * `addPatientDocuments` do the work under a lock that other tabs can wait for. As each file
 * settles, it leaves the list, and an added one is tracked. The list outlives the hook, so a
 * screen opened later shows the same files.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useCallback, useMemo } from 'react';
import { askBeforeUnload } from '#/components/forms/askBeforeUnload';
import { identity } from '#/device/identity';
import { removePicture } from '#/device/images';
import { useSystem } from '#/library/data/liveQueries';
import { getOrCreateSessionId } from '#/library/files/getOrCreateSessionId';
import { resizeImage } from '#/library/images/resizeImage';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { useUser } from '#/library/user/userContext';
import { createId } from '#/utils/createId';
import { MAX_CELL_PX } from '../explorer/cellSizes';
import { thumbnailsOf } from '../thumbnails/thumbnailStore';
import { addPatientDocuments, type FileToAdd } from './addPatientDocuments';
import { whileAdding } from './interruptions';
import { readTakenAt } from './readTakenAt';
import type { UploadedFile, UploadRejection } from './UploadedFile';

const { memoryBytes } = identity;

/**
 * `id` is the one the document will have. `patientId` lets a screen pick its own files from the
 * shared list.
 */
type Adding = { id: string; name: string; patientId: string };
/** Files that are being added. Global, since adding goes on when the screen is left, and is shown again on return. */
const adding$ = observable<Adding[]>([]);
// Asks as long as a file of any patient is in the list, so an entry that was never removed would
// hold up every reload.
askBeforeUnload(() => adding$.peek().length > 0, { outlivesPage: true });

/** Adds files to a patient, or to one of the patient's treatments. */
export const useUploadPatientDocuments = ({ patientId, treatmentId }: { patientId: string; treatmentId?: string }) => {
  const system = useSystem();
  const { db, ensureDocuments } = system;
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  // Subscribes to the whole list; the files of this patient are picked from it below.
  const all = useValue(adding$) as readonly Adding[];

  const upload = useCallback(
    async (files: readonly UploadedFile[]): Promise<UploadRejection[]> => {
      // The ids are made before anything is stored, so that the list, the thumbnail and the
      // tracked document agree on them.
      const toAdd = files.map((file) => ({ id: createId(), file }));
      // Appends to whatever is there, since several uploads may run at once.
      adding$.set((others) => [...others, ...toAdd.map(({ id, file }) => ({ id, name: file.name, patientId }))]);
      const makeThumbnail = async ({ id, file }: FileToAdd) => {
        const picture = await resizeImage(file.uri, MAX_CELL_PX);
        // Without a resized picture there is no thumbnail; the caller gets null.
        if (!picture) return null;
        // The thumbnail is kept as base64 text, so the resized picture at `uri` isn't needed any
        // more. Don't read that address from the returned picture.
        removePicture(picture.uri);
        thumbnailsOf(system).keep(id, { thumbnail_base64: picture.base64, thumbnail_mime_type: picture.mimeType });
        return picture;
      };
      const getSessionId = () => getOrCreateSessionId(userId);
      // One id for the whole choice, not for each file. It names the lock and is also passed to
      // `addPatientDocuments`: `onceAddingIsOver` must be given the same id to wait for this work.
      const addingId = createId();
      return whileAdding(addingId, () =>
        addPatientDocuments(
          { db, memoryBytes, ensureDocuments, getSessionId, makeThumbnail, readTakenAt },
          toAdd,
          { addingId, organizationId, patientId, treatmentId: treatmentId ?? null },
          ({ id, file }, isAdded) => {
            // Failed files leave the list too, before the check below; otherwise they would be
            // shown as being added for good.
            adding$.set((others) => others.filter((other) => other.id !== id));
            if (!isAdded) return;
            const { mimeType, size: sizeBytes } = file;
            trackEvent('document:uploaded', { patientId, documentId: id, mimeType, sizeBytes });
          },
        ),
      );
    },
    [system, db, ensureDocuments, userId, organizationId, patientId, treatmentId, trackEvent],
  );
  // Asked anew on each call, as earlier uploads may have used up space.
  const getFreeBytes = useCallback(async () => (await ensureDocuments()).freeSpaceBytes(), [ensureDocuments]);
  return {
    upload,
    /** Files that are not documents yet, but will be in a moment. */
    adding: useMemo(() => all.filter((one) => one.patientId === patientId), [all, patientId]),
    getFreeBytes,
  };
};
