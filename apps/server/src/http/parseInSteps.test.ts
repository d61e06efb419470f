import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { takeParsed, textOf } from './parseInSteps.ts';

it('forgets a parsed upload that its call does not fetch at once, as when it is sent as a batch', async () => {
  const changes = Array.from({ length: 10_000 }, (_, id) => ({ operation: 'insert', id: `patient-${id}`, value: {} }));
  const upload = { transactions: [{ id: 1, changes }] };
  const read = async () => JSON.parse(await textOf(Buffer.from(JSON.stringify({ json: upload })))).note as string;
  expect(takeParsed(await read())).toEqual(upload);
  const note = await read();
  await setImmediate();
  expect(takeParsed(note)).toBeUndefined();
});
