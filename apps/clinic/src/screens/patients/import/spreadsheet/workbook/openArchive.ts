import { DecodeUTF8, Inflate } from 'fflate';
import { inSteps } from '../../../../../utils/inSteps';
import { SpreadsheetError } from './SpreadsheetError';

const END_OF_DIRECTORY = 0x06054b50;
const END_LENGTH = 22;
const MAX_COMMENT_LENGTH = 0xffff;
const ENTRY = 0x02014b50;
const ENTRY_LENGTH = 46;
const HEADER_LENGTH = 30;
const STORED = 0;
const DEFLATED = 8;

/** A thousandfold at most comes out of a piece: one alone never holds up the screen. */
const PIECE_LENGTH = 1024;
/** Far more than any clinic's list; a small file can be made to grow without end. */
const MAX_UNPACKED_LENGTH = 200_000_000;

/** Some programs write "xl\Workbook.xml". */
const plainName = (name: string) => name.replaceAll('\\', '/').toLowerCase();

const findDirectory = (view: DataView) => {
  const last = view.byteLength - END_LENGTH;
  for (let at = last; at >= Math.max(0, last - MAX_COMMENT_LENGTH); at--)
    if (view.getUint32(at, true) === END_OF_DIRECTORY) return view.getUint32(at + 16, true);
  throw new Error('Not an archive');
};

/** A ZIP archive whose files are unpacked in steps; anybody may have made it. */
export const openArchive = (bytes: Uint8Array, maxLength = MAX_UNPACKED_LENGTH) => {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const entries = new Map<string, { method: number; length: number; unpackedLength: number; headerAt: number }>();
  for (let at = findDirectory(view); view.getUint32(at, true) === ENTRY; ) {
    const nameLength = view.getUint16(at + 28, true);
    const name = new TextDecoder().decode(bytes.subarray(at + ENTRY_LENGTH, at + ENTRY_LENGTH + nameLength));
    entries.set(plainName(name), {
      method: view.getUint16(at + 10, true),
      length: view.getUint32(at + 20, true),
      unpackedLength: view.getUint32(at + 24, true),
      headerAt: view.getUint32(at + 42, true),
    });
    at += ENTRY_LENGTH + nameLength + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  }

  let unpacked = 0;
  const refuseBeyond = (length: number) => {
    if (length > maxLength) throw new SpreadsheetError('الملف أكبر من أن يُقرأ. قسّمه إلى ملفات أصغر.');
  };
  return {
    /** Hands over the text of a file piece by piece; nothing when there is no such file. */
    readText: async (name: string, onText: (text: string) => void) => {
      const entry = entries.get(plainName(name));
      if (!entry) return;
      const { method, length, unpackedLength, headerAt } = entry;
      refuseBeyond(unpacked + unpackedLength);
      const start =
        headerAt + HEADER_LENGTH + view.getUint16(headerAt + 26, true) + view.getUint16(headerAt + 28, true);
      if (start + length > bytes.length || (method !== STORED && method !== DEFLATED))
        throw new Error(`Can't unpack ${name}`);

      const decoder = new DecodeUTF8(onText);
      const take = (data: Uint8Array, isLast: boolean) => {
        // What the archive says of itself may be wrong.
        unpacked += data.length;
        refuseBeyond(unpacked);
        decoder.push(data, isLast);
      };
      const unpacker = method === STORED ? { push: take } : new Inflate(take);
      const pieces = Array.from({ length: Math.ceil(length / PIECE_LENGTH) }, (_, index) => index * PIECE_LENGTH);
      await inSteps(pieces, (from) => {
        const to = Math.min(from + PIECE_LENGTH, length);
        unpacker.push(bytes.subarray(start + from, start + to), to === length);
      });
    },
  };
};

export type Archive = ReturnType<typeof openArchive>;
