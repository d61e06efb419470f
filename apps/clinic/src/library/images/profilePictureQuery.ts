import { DAY_MS } from '@quorvelane/domain/durations';
import { PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { queryOptions, skipToken } from '@tanstack/react-query';
import { trpc } from '../api/trpc';
import type { PowerSyncSystem } from '../data/PowerSyncSystem';
import type { DocumentsEngine } from '../files/createDocumentsEngine';
import { manifestKey } from '../files/manifestKey';
import { queryClient } from '../signedIn/queryClient';
import { IMAGE_BUCKET_WIDTHS, type ImageBucket } from './IMAGE_BUCKET_WIDTHS';
import { resolveAvatarSource } from './resolveAvatarSource';
import { resolveImageQuality } from './resolveImageQuality';
import type { PictureFile } from './usePictureFiles';

const ALL = 'profile-picture';
const FRESH_MS = DAY_MS;

const isAtServer = (address: string | null | undefined) => !address || address.startsWith('http');

const lookUpAgain = (queryHash: string) =>
  queryClient.invalidateQueries({ queryKey: [ALL], predicate: (query) => query.queryHash === queryHash });

const followed = new WeakSet<DocumentsEngine>();

/** Invalidates the addresses of pictures that have been downloaded to this device meanwhile. */
const followDownloads = (engine: DocumentsEngine) => {
  if (followed.has(engine)) return;
  followed.add(engine);
  const lastArrivals = new Map<string, number>();
  engine.watch(async () => {
    for (const { queryKey, queryHash, state } of queryClient.getQueryCache().findAll({ queryKey: [ALL] })) {
      const fileId = queryKey[3] as string | null;
      if (!fileId || !isAtServer(state.data as string | null)) continue;
      // A sign-out closes the engine's files, perhaps just now.
      const download = await engine.getDownloadState(fileId).catch(() => null);
      if (download?.status !== 'succeeded' || lastArrivals.get(queryHash) === download.updatedAt) continue;
      lastArrivals.set(queryHash, download.updatedAt);
      void lookUpAgain(queryHash);
    }
  });
};

const keptOf = async ({ files }: PowerSyncSystem, fileId: string) =>
  files.attachments.uri(manifestKey(PROFILE_PICTURE_COLLECTION, fileId));

const lookUp = async (system: PowerSyncSystem, fileId: string, width: number, hasArrived: boolean) => {
  // A picture on this device needn't wait for the documents engine, which starts only after the first screen.
  const kept = await keptOf(system, fileId).catch(() => null);
  if (kept) return kept;
  const engine = await system.ensureDocuments();
  followDownloads(engine);
  return resolveAvatarSource(fileId, {
    ...engine,
    sign: async () => {
      if (!hasArrived) return null;
      const quality = await resolveImageQuality();
      return (await trpc.images.sign.mutate({ fileId, width, quality }))?.url ?? null;
    },
  });
};

/** The person's former picture, which is shown until the new one is available. */
const lastPictureOf = (userId: string, width: number) =>
  queryClient.getQueriesData<string | null>({ queryKey: [ALL, userId, width] }).findLast(([, address]) => address)?.[1];

/** The address of a person's picture, for all places that show it in one size. A missing one is looked up each time. */
export const profilePictureQuery = (
  system: PowerSyncSystem,
  { user_id: userId, avatar_file_id: fileId, upload_status }: PictureFile,
  bucket: ImageBucket,
) => {
  const width = IMAGE_BUCKET_WIDTHS[bucket];
  const hasArrived = upload_status === 'succeeded';
  return queryOptions({
    queryKey: [ALL, userId, width, fileId, hasArrived],
    queryFn: userId && fileId ? () => lookUp(system, fileId, width, hasArrived) : skipToken,
    placeholderData: null,
    // Without `upload_status`, the user may no longer see this person's picture, nor the former one.
    select: (address) => address ?? ((upload_status && userId && lastPictureOf(userId, width)) || null),
    staleTime: ({ state }) => (state.data ? FRESH_MS : 0),
    networkMode: 'offlineFirst',
  });
};
