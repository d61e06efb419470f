import { Readable } from 'node:stream';
import { setImmediate } from 'node:timers/promises';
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
  await setImmediate();
  expect(takeParsed(note)).toBeUndefined();
});
