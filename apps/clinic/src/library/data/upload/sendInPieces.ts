import { UPLOAD_PIECE_HEADER } from '@quorvelane/domain/upload';
import { createId } from '#/utils/createId';

/** Sends a part of a body; `workBytes` is the size of what the server works on before it answers. */
type Send = (part: Uint8Array, headers: Record<string, string>, workBytes: number) => Promise<Response>;

export const PIECE_BYTES = 256 * 1024;
/** Smaller than what every proxy must let pass for anybody to sign in. */
const LEAST_PIECE_BYTES = 16 * 1024;
/** Goes last and alone: what is sent once more because the server was busy is small. */
const END_BYTES = 8;
const GZIP = 0x1f;

/** A gzip file ends with the checksum and the length of its text, by which it is known when it is sent again. */
const nameOf = (body: Uint8Array) =>
  body[0] === GZIP ? [body.length, ...body.subarray(-END_BYTES)].join('-') : createId();

/**
 * Sends what one request can't hold. Nginx takes no more than a megabyte until somebody tells it otherwise, and a line
 * that breaks every minute brings nothing larger to its end. So what didn't pass whole is sent in pieces, of which the
 * server makes one request again: it judges an import as a whole.
 */
export const makePieceSender = () => {
  let isDivided = false;
  let pieceBytes = PIECE_BYTES;
  /** How much of which body the server has. */
  let arrived = { name: '', bytes: 0 };

  const sendWhole = async (body: Uint8Array, send: Send): Promise<Response | undefined> => {
    isDivided = true;
    const answer = await send(body, {}, body.length);
    isDivided = !answer.ok;
    return answer.status === 413 ? undefined : answer;
  };

  /** Undefined until the server has answered the whole. */
  const sendPiece = async (name: string, body: Uint8Array, send: Send): Promise<Response | undefined> => {
    const start = arrived.name === name ? arrived.bytes : 0;
    const last = body.length - END_BYTES;
    const end = start < last ? Math.min(start + pieceBytes, last) : body.length;
    const headers = { [UPLOAD_PIECE_HEADER]: `${name} ${start} ${body.length}` };
    const sendOnce = () => send(body.slice(start, end), headers, end === body.length ? end : 0);
    // Else the queue would be read and packed anew for each piece that gets lost.
    const answer = await sendOnce().catch(sendOnce);
    if (answer.status === 413 && end - start > LEAST_PIECE_BYTES) {
      pieceBytes /= 4;
      return undefined;
    }
    if (answer.status !== 202) {
      // An older server knows no pieces, and takes them for damaged.
      if (answer.status === 400 || answer.status === 413) isDivided = false;
      return answer;
    }
    arrived = { name, bytes: (await answer.json()).arrived };
    // It was started again, or had no room. The engine comes back after a pause.
    if (arrived.bytes <= start) throw new Error('The server has lost a part of the upload');
    return undefined;
  };

  return async (body: Uint8Array, send: Send): Promise<Response> => {
    const name = nameOf(body);
    for (;;) {
      const answer = await (isDivided ? sendPiece(name, body, send) : sendWhole(body, send));
      if (answer) return answer;
    }
  };
};
