/*
 * Packs small archives in memory and reads one file back through openArchive, whole, over the
 * limit or cut short.
 */
import { strToU8, zipSync } from 'fflate';
import { describe, expect, it } from 'vitest';
import { openArchive } from './openArchive';

/**
 * 12 characters in 22 bytes, 10,000 times: 220,000 bytes, more than the limit of 100,000 used
 * below.
 */
const LONG = 'سجلّ المرضى '.repeat(10_000);

const read = async (bytes: Uint8Array, maxLength?: number) => {
  let text = '';
  await openArchive(bytes, maxLength).readText('xl/a.xml', (piece) => {
    text += piece;
  });
  return text;
};

describe('an archive', () => {
  it.each([0, 6] as const)('gives its text, packed at level %i', async (level) => {
    expect(await read(zipSync({ 'other.xml': strToU8('x'), 'xl/a.xml': strToU8(LONG) }, { level }))).toBe(LONG);
  });

  it('is given up when it grows too long, whatever it says of itself', async () => {
    const bytes = zipSync({ 'xl/a.xml': strToU8(LONG) });
    await expect(read(bytes, 100_000)).rejects.toThrow('الملف أكبر من أن يُقرأ');
    const view = new DataView(bytes.buffer);
    // The end record has 22 bytes and names the directory's place at byte 16, so 6 bytes before
    // the end.
    const directoryAt = view.getUint32(bytes.length - 6, true);
    // With a stated size of 1, only the count kept while unpacking can refuse.
    view.setUint32(directoryAt + 24, 1, true);
    await expect(read(bytes, 100_000)).rejects.toThrow('الملف أكبر من أن يُقرأ');
  });

  it('is refused when its end is missing', async () => {
    const bytes = zipSync({ 'xl/a.xml': strToU8(LONG) });
    await expect(read(bytes.slice(0, -30))).rejects.toThrow();
  });
});
