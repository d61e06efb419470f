import { setImmediate } from 'node:timers/promises';
import { expect, it } from 'vitest';
import { takeRead, textOf } from './parseInSteps.ts';

it('keeps nothing of a large upload that its call does not fetch, such as one that is sent as several', async () => {
  const changes = Array.from({ length: 10_000 }, (_, id) => ({ operation: 'insert', id: `patient-${id}`, value: {} }));
  const upload = { transactions: [{ id: 1, changes }] };
  const read = async () => JSON.parse(await textOf(Buffer.from(JSON.stringify({ json: upload })))).note as string;
  expect(takeRead(await read())).toEqual(upload);
  const note = await read();
  await setImmediate();
  expect(takeRead(note)).toBeUndefined();
});
