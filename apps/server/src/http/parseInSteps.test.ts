/*
 * Sends uploads through the parser in pieces and fetches the results by their notes. The texts are
 * large enough to be parsed in steps, as a small one would come back as text, without a note.
 */
import { Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';
import { MAX_VALUE_LENGTH } from '@quorvelane/domain/tables';
import { expect, it } from 'vitest';
import { parsePieces, takeParsed } from './parseInSteps.ts';

it('forgets a parsed upload that its call does not fetch at once, as when it is sent as a batch', async () => {
  const changes = Array.from({ length: 10_000 }, (_, id) => ({ operation: 'insert', id: `patient-${id}`, value: {} }));
  const upload = { transactions: [{ id: 1, changes }] };
  const read = async () => {
    const text = Buffer.from(JSON.stringify({ json: upload }));
    const pieces = Readable.from([text.subarray(0, 300_001), text.subarray(300_001)]);
    return JSON.parse(await parsePieces(pieces, () => {})).note as string;
  };
  expect(takeParsed(await read())).toEqual(upload);
  const note = await read();
  // The parser queued its own deletion earlier, so it has run once this resolves.
  await setImmediate();
  expect(takeParsed(note)).toBeUndefined();
});

it.each(['ب', '\\', '\u0007', '😀'])(
  'keeps of endless texts of %j only what shows that they are too long',
  async (character) => {
    const long = character.repeat(MAX_VALUE_LENGTH / character.length);
    const changeOf = (name: string) => ({
      operation: 'insert',
      id: 'chair',
      value: { name, notes: 'بجانب "النافذة"\\' },
    });
    // Only the middle name is too long; its neighbours must arrive unchanged.
    const changes = [long, `${long}${long}${long}`, 'اليمين'].map(changeOf);
    const text = Buffer.from(JSON.stringify({ json: { transactions: [{ id: 1, changes }] } }));
    // Ends pieces at any place, also within a character.
    const pieces = Array.from({ length: Math.ceil(text.length / 99_991) }, (_, index) =>
      text.subarray(index * 99_991, (index + 1) * 99_991),
    );
    const { note } = JSON.parse(await parsePieces(Readable.from(pieces), () => {}));
    const read = (takeParsed(note) as { transactions: [{ changes: typeof changes }] }).transactions[0].changes;
    const [allowed, cut, short] = read;
    expect([allowed?.value.name === long, short]).toEqual([true, changeOf('اليمين')]);
    // The notes behind the cut name are whole, so the shortener found the right closing quote
    // despite escapes.
    expect(cut).toEqual(changeOf(cut?.value.name ?? ''));
    expect(cut?.value.name.length).toBeGreaterThan(MAX_VALUE_LENGTH);
    // The shortener keeps MAX_VALUE_LENGTH + 1 characters. It counts 😀 once, but `length` counts
    // it twice, which gives 2 * MAX_VALUE_LENGTH + 2.
    expect(cut?.value.name.length).toBeLessThan(MAX_VALUE_LENGTH * character.length + 5);
  },
);
