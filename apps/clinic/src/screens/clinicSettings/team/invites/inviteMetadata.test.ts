/*
 * Checks that both readers of invitation metadata agree on stored text, whether it is encoded
 * once, encoded twice or unusable.
 */
import { expect, it } from 'vitest';
import { readInviteMetadata, savedInviteFormValues } from './inviteMetadata';

const formValues = { patients: { view: true, add: false } };
/**
 * Encodes a value as JSON the given number of times; zero returns it as it is. The cases show that
 * two layers are still read, also around the inner `formValues`, while a third gives null.
 */
const wrap = (value: unknown, times: number): string =>
  times === 0 ? (value as string) : wrap(JSON.stringify(value), times - 1);

it.each<[string, unknown, unknown]>([
  ['JSON', wrap({ formValues }, 1), { formValues }],
  ['JSON in JSON', wrap({ formValues: wrap(formValues, 2) }, 2), { formValues }],
  ['JSON three times', wrap({ formValues }, 3), null],
  ['other keys', wrap({ awaitingCode: true, from: 'web' }, 1), { awaitingCode: true, from: 'web' }],
  [
    'a part that is no permission',
    wrap({ formValues: { ...formValues, labs: { add: 1 }, chairs: 'x' } }, 1),
    { formValues },
  ],
  ['nothing that is one', wrap({ formValues: { labs: { add: 'yes' } } }, 1), null],
  ['a list', '[1]', null],
  ['no JSON', '{', null],
  ['nothing', null, null],
])('reads the metadata of an invitation: %s', (_name, stored, read) => {
  expect(readInviteMetadata(stored)).toEqual(read);
  // Where the full reader finds no permissions, as with `awaitingCode` alone, this one must give
  // null rather than undefined.
  expect(savedInviteFormValues(stored)).toEqual((read as { formValues?: object } | null)?.formValues ?? null);
});
