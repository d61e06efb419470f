import { MINUTE_MS } from '@quorvelane/domain/durations';
import { UPLOAD_PIECE_HEADER } from '@quorvelane/domain/upload';
import { makeRoom } from '../limits/makeRoom.ts';
import { MEGABYTE, type ReceivedRequest } from './receiveBody.ts';

/** More than the largest import takes, which comes packed. */
const ROOM_BYTES = 32 * MEGABYTE;
/** What Node may keep beside a small piece. */
const BESIDE_PIECE_BYTES = 8 * 1024;
/** Also after the last piece: its answer may be lost, or say that the device has to wait. */
const KEPT_MS = 10 * MINUTE_MS;

type Upload = { pieces: Buffer[]; bytes: number; take(bytes: number): boolean; end(): void; late: NodeJS.Timeout };

/**
 * Puts uploads together that come in pieces, since a proxy lets none of their size pass. A piece names its upload, where
 * it begins, and the size of the whole; one at 0 begins anew. With the last one, the request gets the whole body, as if
 * it had come so. For all others the number of bytes that have arrived is returned, from where the device goes on.
 */
export const makeJoinPieces = () => {
  const room = makeRoom('memory for uploads that come in pieces', ROOM_BYTES, { isForArrivals: true });
  const uploads = new Map<string, Upload>();

  const begin = (userId: string, key: string): Upload => {
    uploads.get(key)?.end();
    const end = () => {
      clearTimeout(late);
      place.leave();
      if (uploads.get(key) === upload) uploads.delete(key);
    };
    const place = room.enter(userId, end);
    const late = setTimeout(end, KEPT_MS).unref();
    const upload: Upload = { pieces: [], bytes: 0, take: place.take, end, late };
    uploads.set(key, upload);
    return upload;
  };

  return (userId: string, request: ReceivedRequest): number | undefined => {
    const header = request.headers[UPLOAD_PIECE_HEADER];
    const { rawBody } = request;
    if (!header || !rawBody) return undefined;
    const [name, start, size] = String(header).split(' ');
    const key = `${userId} ${name}`;
    const upload = start === '0' ? begin(userId, key) : uploads.get(key);
    if (!upload) return 0;
    upload.late.refresh();
    // One whose answer was lost comes again.
    if (Number(start) === upload.bytes) {
      if (!upload.take(rawBody.length + BESIDE_PIECE_BYTES)) {
        upload.end();
        return 0;
      }
      upload.pieces.push(rawBody);
      upload.bytes += rawBody.length;
    }
    const isLast = Number(start) + rawBody.length === Number(size);
    if (!isLast || upload.bytes !== Number(size)) return upload.bytes;
    // Whoever finds no room here is refused when the text is read.
    request.place?.take(upload.bytes);
    request.rawBody = Buffer.concat(upload.pieces);
    return undefined;
  };
};
