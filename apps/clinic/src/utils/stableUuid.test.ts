/*
 * Pins `stableUuid` to one known id, then checks with forty texts that ids differ, count as
 * derived and keep the clinic's part.
 */
import { clinicsPartOf, isDerivedId } from '@quorvelane/domain/derivedIds';
import { expect, it } from 'vitest';
import { createId } from './createId';
import { stableUuid } from './stableUuid';

const CLINIC = '3f2a9c10-77de-4b1c-9a55-0c4d2e6f8a31';

// Other devices, and rows that are stored already, count on these very ids.
it('makes the same UUID of a text on every device of a clinic, and another one in every other clinic', async () => {
  const text = 'default_wallet_names:clinic:USD';
  expect(await stableUuid(CLINIC, text)).toBe('3f2a9c10-77de-8474-bdae-7c83e5de9e7e');
  expect(await stableUuid(createId(), text)).not.toBe(await stableUuid(CLINIC, text));
  const ids = await Promise.all(Array.from({ length: 40 }, (_, number) => stableUuid(CLINIC, `رصيد ${number}`)));
  expect(new Set(ids).size).toBe(40);
  expect(ids.filter((id) => !isDerivedId(id) || clinicsPartOf(id) !== clinicsPartOf(CLINIC))).toEqual([]);
  // Character 19 opens the fourth group, where the UUID variant allows just these four digits. The
  // texts are fixed, so the forty ids meet all four on each run.
  expect([...new Set(ids.map((id) => id.charAt(19)))].sort()).toEqual(['8', '9', 'a', 'b']);
  expect(isDerivedId(createId())).toBe(false);
});
