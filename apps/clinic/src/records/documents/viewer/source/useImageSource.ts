import { observable, when } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { network } from '#/device/network';
import { refusalCode } from '#/library/api/refusalCode';
import { useSystem } from '#/library/data/liveQueries';
import { thumbnailDataUri } from '#/library/files/ThumbnailSource';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useNullableOrganization } from '#/library/user/organizationContext';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { useDocumentThumbnail } from '#/records/documents/thumbnails/useDocumentThumbnail';
import { fetchBytes } from '#/records/documents/transfers/fetchBytes';
import { throwIfAborted } from '#/utils/inSteps';
import { getDisplayImageUrl, readLocalDisplayUri, readRemoteDisplayUri } from './displayUris';
import { readWhenShown } from './readWhenShown';
import { type DisplaySource, resolveDisplaySource } from './resolveDisplaySource';

export type ImageSource = {
  status: 'loading' | 'ready' | 'error';
  /** Null until there is something better than the placeholder. */
  url: string | null;
  /** Whether the picture was just fetched from the server. */
  isRemote: boolean;
  /** The document's thumbnail. */
  placeholder: string | null;
  errorKind: SourceFailure | null;
  retry: () => void;
  /** Looks for another copy, once this device has failed to draw the one at `url`. */
  replace: () => void;
};

/** "elsewhere": only the device that added the file has it. */
export type SourceFailure = 'offline-uncached' | 'network' | 'elsewhere';

const describeFailure = (isOffline: boolean, hasArrived: boolean): SourceFailure => {
  if (isOffline) return 'offline-uncached';
  return hasArrived ? 'network' : 'elsewhere';
};

/** The documents in front whose pictures are still being fetched. */
const awaited$ = observable<string[]>([]);

/**
 * Resolves when a picture may be fetched from the server: at once for the one in front. Its neighbours are prefetched
 * after it, so that they are there when somebody turns the page, but not over mobile data, which may be expensive.
 */
const whenDue = async (documentId: string) => {
  const { isCellular } = await network.read();
  await when(() => {
    const awaited = awaited$.get();
    return awaited.includes(documentId) || (!isCellular && awaited.length === 0);
  });
};

/** The best picture of a document that this device can get. `isInFront`: its page is shown, not a neighbour of it. */
export const useImageSource = (document: ExplorerDocument, isInFront: boolean): ImageSource => {
  const { files, ensureDocuments } = useSystem();
  const { organizationId } = useNullableOrganization();
  const isOffline = useValue(isTrulyOffline$);
  const thumbnail = useDocumentThumbnail(document.id);
  const { id, file_id: fileId } = document;
  /** Whether the file has reached the server. When it does, the picture is read again. */
  const hasArrived = document.upload_status === 'succeeded';
  const [undrawnId, setUndrawnId] = useState<string | null>(null);
  /** Browsers can't draw the TIFF that somebody keeps on the device, but its rendition. */
  const isDrawable = fileId === null || undrawnId !== fileId;

  const resolve = async (signal: AbortSignal): Promise<DisplaySource> => {
    if (!fileId) throw new Error('The document has no file');
    const readRemote = async (clinicId: string, over: AbortSignal) => {
      await whenDue(id);
      throwIfAborted(over);
      try {
        return await readRemoteDisplayUri(files, await getDisplayImageUrl(fileId, clinicId), fileId, over);
      } catch (error) {
        // The server can't read every kind of picture, such as the BMP of older X-ray machines. Devices often can.
        if (refusalCode(error) !== 'UNPROCESSABLE_CONTENT') throw error;
        await fetchBytes(await ensureDocuments(), fileId);
        return readLocalDisplayUri(files, fileId);
      }
    };
    const found = resolveDisplaySource({
      readLocal: () => readLocalDisplayUri(files, fileId, isDrawable),
      readRemote: isOffline || !hasArrived || !organizationId ? null : (over) => readRemote(organizationId, over),
      signal,
    });
    if (isDrawable) return found;
    // Without a rendition, the viewer offers to open the file itself elsewhere.
    return found.catch(async () => ({ uri: await readLocalDisplayUri(files, fileId), isRemote: false }));
  };

  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['viewer-image', id, fileId, hasArrived, isOffline, isDrawable],
    queryFn: ({ signal }) => resolve(signal),
    // The picture stays while it is read again: otherwise it would flash, and lose its zoom.
    placeholderData: (last, query) =>
      query?.queryKey[2] === fileId && query.queryKey[5] === isDrawable ? last : undefined,
    ...readWhenShown,
  });

  const isAwaited = isInFront && isFetching;
  useEffect(() => {
    if (!isAwaited) return;
    awaited$.set((awaited) => [...awaited, id]);
    return () => awaited$.set((awaited) => awaited.filter((other) => other !== id));
  }, [id, isAwaited]);

  // A picture that could not be prefetched may be fetched now.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the page comes to the front
  useEffect(() => {
    if (isInFront && error) void refetch();
  }, [isInFront]);

  const small = thumbnail?.thumbnail_base64;
  const placeholder = small ? thumbnailDataUri(small, thumbnail.thumbnail_mime_type) : null;
  const again = { retry: () => void refetch(), replace: () => setUndrawnId(fileId) };
  const shown = data ?? (error && placeholder ? { uri: placeholder, isRemote: false } : null);
  if (shown) {
    return { status: 'ready', url: shown.uri, isRemote: shown.isRemote, placeholder, errorKind: null, ...again };
  }
  // A document with a thumbnail has not failed: the thumbnail is still being read, and is then shown instead.
  const hasFailed = error && !document.thumbnail_width;
  return {
    status: hasFailed ? 'error' : 'loading',
    url: null,
    isRemote: false,
    placeholder,
    errorKind: hasFailed ? describeFailure(isOffline, hasArrived) : null,
    ...again,
  };
};
