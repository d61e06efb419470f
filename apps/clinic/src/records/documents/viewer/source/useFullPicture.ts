import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import { canDrawWhole } from '#/device/images';
import { useSystem } from '#/library/data/liveQueries';
import { TransferStatus } from '#/library/files/vocabulary';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useNullableOrganization } from '#/library/user/organizationContext';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { fetchBytes } from '#/records/documents/transfers/fetchBytes';
import { useEngineDownloadState } from '#/records/documents/transfers/useEngineTransfers';
import { getLargestImageUrl, isRarelyDrawn, readFileUri } from './displayUris';
import { readWhenShown } from './readWhenShown';

/**
 * The picture's own file, which is fetched once somebody enlarges the picture: what is shown whole is often a copy as
 * wide as the screen, in which a fracture can't be seen. `url` is null while this device doesn't have the file.
 */
export const useFullPicture = (
  document: ExplorerDocument,
  isEnlarged: boolean,
): { url: string | null; isArriving: boolean } => {
  const { files, ensureDocuments } = useSystem();
  const { organizationId } = useNullableOrganization();
  const canArrive = !useValue(isTrulyOffline$) && document.upload_status === 'succeeded';
  const { file_id: fileId } = document;
  /** A download that was given up for now may go on later. */
  const isHere = useEngineDownloadState(isEnlarged ? fileId : null)?.status === TransferStatus.Succeeded;

  const readFile = async (id: string) => {
    const uri = await readFileUri(files, id);
    if (uri || !canArrive) return uri;
    await fetchBytes(await ensureDocuments(), id);
    return readFileUri(files, id);
  };
  const read = async (id: string) => {
    if (!isRarelyDrawn(document)) {
      const uri = await readFile(id);
      if (!uri || (await canDrawWhole(uri))) return uri;
    }
    return canArrive && organizationId ? getLargestImageUrl(id, organizationId) : null;
  };
  const { data = null, isFetching } = useQuery({
    queryKey: ['viewer-full-picture', fileId, canArrive, isHere],
    queryFn: () => (fileId ? read(fileId) : null),
    enabled: isEnlarged,
    // The picture stays as sharp as it is while the network comes and goes.
    placeholderData: (last, query) => (query?.queryKey[1] === fileId ? last : undefined),
    ...readWhenShown,
  });
  return { url: data, isArriving: isFetching && canArrive };
};
