import { PATIENT_DOCUMENT_COLLECTION } from '@quorvelane/domain/fileCollections';
import { Dimensions, PixelRatio } from 'react-native';
import type { UserFiles } from '#/device/files/UserFiles';
import { trpc } from '#/library/api/trpc';
import { manifestKey } from '#/library/files/manifestKey';
import { readRenditionUri, renditionTarget } from '#/library/files/renditionCache';
import { resolveImageQuality } from '#/library/images/resolveImageQuality';
import { createLogger } from '#/library/logging/createLogger';
import type { ExplorerDocument } from '#/records/documents/ExplorerDocument';
import { throwIfAborted } from '#/utils/inSteps';

const MAX_WIDTH = 2560;
const MAX_RATIO = 3;
const MAX_QUALITY = 80;

/** Types of pictures that only iPhones and Safari can draw. Elsewhere, an error doesn't mean that they are damaged. */
const RARELY_DRAWN_TYPES = ['image/tiff', 'image/heic', 'image/heif'];
export const isRarelyDrawn = ({ mime_type: type }: Pick<ExplorerDocument, 'mime_type'>) =>
  type !== null && RARELY_DRAWN_TYPES.includes(type);

const logger = createLogger('documents');

/** The file itself; null where this device doesn't have it. Read directly, since the engine starts later. */
export const readFileUri = (files: UserFiles, fileId: string): Promise<string | null> =>
  files.attachments.uri(manifestKey(PATIENT_DOCUMENT_COLLECTION, fileId)).catch(() => null);

/** The file itself, unless this device can't draw it, or else its rendition. */
export const readLocalDisplayUri = async (files: UserFiles, fileId: string, isDrawable = true): Promise<string> => {
  const uri = (isDrawable && (await readFileUri(files, fileId))) || (await readRenditionUri(files, fileId));
  if (!uri) throw new Error(`${fileId} is not on this device`);
  return uri;
};

/** As wide as the screen, not the window: the rendition is kept, and the window may grow. */
const displayWidth = () =>
  Math.min(MAX_WIDTH, Math.round(Dimensions.get('screen').width * Math.min(PixelRatio.get(), MAX_RATIO)));

/** The address of a rendition for this device. */
export const getDisplayImageUrl = async (fileId: string, organizationId: string): Promise<string> => {
  const size = { width: displayWidth(), quality: await resolveImageQuality() };
  return (await trpc.images.sign.mutate({ organizationId, fileId, ...size })).url;
};

/** The address of the largest rendition: it takes the place of files that the device can't draw. */
export const getLargestImageUrl = async (fileId: string, organizationId: string): Promise<string> =>
  (await trpc.images.sign.mutate({ organizationId, fileId, width: MAX_WIDTH, quality: MAX_QUALITY })).url;

/** Fetches a rendition and keeps it for the next time. */
export const readRemoteDisplayUri = async (
  files: UserFiles,
  url: string,
  fileId: string,
  signal: AbortSignal,
): Promise<string> => {
  const response = await fetch(url, { signal, headers: { accept: 'image/webp,*/*' } });
  // A captive portal, as in hotels, answers every request with a page of its own.
  const isPicture = response.ok && response.headers.get('content-type')?.startsWith('image/');
  if (!isPicture) throw new Error(`The storage answered ${response.status} with no picture`);
  const bytes = new Uint8Array(await response.arrayBuffer());
  throwIfAborted(signal);
  try {
    const writer = (await renditionTarget(files, fileId)).getWriter();
    await writer.write(bytes);
    await writer.close();
    return (await readRenditionUri(files, fileId)) ?? url;
  } catch (error) {
    // The device may be full. The picture can still be shown from its address.
    logger.warn('A picture cannot be kept', error);
    return url;
  }
};
