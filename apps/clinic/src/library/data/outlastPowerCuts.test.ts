/*
 * Opens fresh databases, each standing for a former state of the same one, and looks at the
 * numbers that `ps_crud` gives to new changes. Also checks the disk setting and the retry after a
 * failed first write.
 */
import { randomUUID } from 'node:crypto';
import { expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { outlastPowerCuts } from './outlastPowerCuts';

/** The numbers of what is saved in one of many copies of a database. */
const openCopy = async () => {
  const { powersync, insert } = await openTestDatabase();
  const { signal } = new AbortController();
  return {
    powersync,
    open: () => outlastPowerCuts(powersync, signal),
    saveTwo: async () => {
      await insert('patient_profile_labels', { id: randomUUID() }, { id: randomUUID() });
      return (await powersync.getAll<{ id: number }>('SELECT id FROM ps_crud')).map(({ id }) => id);
    },
  };
};

it('gives no number of a change twice, whichever former state of a database goes on', async () => {
  const numbers: number[] = [];
  for (let copy = 1; copy <= 3; copy++) {
    const { open, saveTwo } = await openCopy();
    await open();
    numbers.push(...(await saveTwo()));
  }
  // Without the skip, each of the three copies would count from 1, and the set would hold 2
  // numbers instead of 6.
  expect(new Set(numbers).size).toBe(6);
  expect(numbers.every(Number.isSafeInteger)).toBe(true);
});

it('has each save wait for the disk', async () => {
  const { powersync, open } = await openCopy();
  // Set lower first, so that the 2 below, which is FULL, can only come from `open`.
  await powersync.execute('PRAGMA synchronous = NORMAL');
  await open();
  expect(await powersync.get('PRAGMA synchronous')).toEqual({ synchronous: 2 });
});

it('opens on a full device, and skips the used numbers once there is room', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { powersync, open, saveTwo } = await openCopy();
  // Only the first transaction fails, so the retry goes through.
  vi.spyOn(powersync, 'writeTransaction').mockRejectedValueOnce(new Error('database or disk is full'));
  await open();
  // Each try adds two rows, so counting alone stays far below 1000.
  await vi.waitFor(async () => expect((await saveTwo()).at(-1)).toBeGreaterThan(1000));
});
