import { observable, when } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { network } from '#/device/network';
import { refusalCode } from '#/library/api/refusalCode';
import { useSystem } from '#/library/data/liveQueries';
import { thumbnailDataUri } from '#/library/files/ThumbnailSource';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useNullableOrganization } from '#/library/user/organizationContext';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { useDocumentThumbnail } from '#/records/documents/thumbnails/useDocumentThumbnail';
import { throwIfAborted } from '#/utils/inSteps';
import { getDisplayImageUrl, readLocalDisplayUri, readRemoteDisplayUri } from './displayUris';
import { type DisplaySource, resolveDisplaySource } from './resolveDisplaySource';

export type ImageSource = {
  status: 'loading' | 'ready' | 'error';
  /** Null until there is something better than the placeholder. */
  url: string | null;
  /** The server has just sent it. */
  isRemote: boolean;
  /** The small picture that came with the document. */
  placeholder: string | null;
  errorKind: SourceFailure | null;
  retry: () => void;
};

/** "elsewhere": only the device that added it has the file. "damaged": nobody can make a picture of it. */
export type SourceFailure = 'offline-uncached' | 'network' | 'elsewhere' | 'damaged';

const describeFailure = (error: unknown, isOffline: boolean, hasArrived: boolean): SourceFailure => {
  if (isOffline) return 'offline-uncached';
  if (!hasArrived) return 'elsewhere';
  return refusalCode(error) === 'UNPROCESSABLE_CONTENT' ? 'damaged' : 'network';
};

/** The documents that people are looking at and whose pictures are not there yet. */
const awaited$ = observable<string[]>([]);

/**
 * Resolves when the server may be asked for a picture: at once for the one in front. Its neighbours come after it, so
 * that the next one is there when somebody turns the page, but nobody pays for mobile data to get them.
 */
const whenDue = async (documentId: string) => {
  const { isCellular } = await network.read();
  await when(() => {
    const awaited = awaited$.get();
    return awaited.includes(documentId) || (!isCellular && awaited.length === 0);
  });
};

/** What shows a document's picture: the best that this device can get. `isInFront`: somebody is looking at it. */
export const useImageSource = (document: ExplorerDocument, isInFront: boolean): ImageSource => {
  const { files } = useSystem();
  const { organizationId } = useNullableOrganization();
  const isOffline = useValue(isTrulyOffline$);
  const thumbnail = useDocumentThumbnail(document.id);
  const { id, file_id: fileId } = document;
  /** At the server, which is asked again when this changes. */
  const hasArrived = document.upload_status === 'succeeded';

  const resolve = async (signal: AbortSignal): Promise<DisplaySource> => {
    if (!fileId) throw new Error('The document has no file');
    const readRemote = async (clinicId: string, over: AbortSignal) => {
      await whenDue(id);
      throwIfAborted(over);
      return readRemoteDisplayUri(files, await getDisplayImageUrl(fileId, clinicId), fileId, over);
    };
    return resolveDisplaySource({
      readLocal: () => readLocalDisplayUri(files, fileId),
      readRemote: isOffline || !hasArrived || !organizationId ? null : (over) => readRemote(organizationId, over),
      signal,
    });
  };

  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['viewer-image', id, fileId, hasArrived, isOffline],
    queryFn: ({ signal }) => resolve(signal),
    // Until the new answer is there: the picture would flash, and lose its zoom.
    placeholderData: (last, query) => (query?.queryKey[2] === fileId ? last : undefined),
    networkMode: 'always',
    retry: false,
    refetchOnWindowFocus: false,
    refetchOnReconnect: false,
    staleTime: 0,
    gcTime: 0,
  });

  const isAwaited = isInFront && isFetching;
  useEffect(() => {
    if (!isAwaited) return;
    awaited$.set((awaited) => [...awaited, id]);
    return () => awaited$.set((awaited) => awaited.filter((other) => other !== id));
  }, [id, isAwaited]);

  // What failed while it was a neighbour may succeed now.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the page comes to the front
  useEffect(() => {
    if (isInFront && error) void refetch();
  }, [isInFront]);

  const small = thumbnail?.thumbnail_base64;
  const placeholder = small ? thumbnailDataUri(small, thumbnail.thumbnail_mime_type) : null;
  const retry = () => void refetch();
  const shown = data ?? (error && placeholder ? { uri: placeholder, isRemote: false } : null);
  if (shown) return { status: 'ready', url: shown.uri, isRemote: shown.isRemote, placeholder, errorKind: null, retry };
  // The small picture may still be read.
  const hasFailed = error && !document.thumbnail_width;
  return {
    status: hasFailed ? 'error' : 'loading',
    url: null,
    isRemote: false,
    placeholder,
    errorKind: hasFailed ? describeFailure(error, isOffline, hasArrived) : null,
    retry,
  };
};
