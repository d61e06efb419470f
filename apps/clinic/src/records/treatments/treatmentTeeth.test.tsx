/*
 * Checks that the stored forms of a treatment's teeth are read into one list of tooth ids, and
 * that the count query ignores repeated teeth.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildTreatmentToothCountQuery } from './createBuildTreatmentToothCountQuery';
import { type ToothIdsArray, useTreatmentToothIds } from './useTreatmentToothIds';

// Entries without a tooth id are dropped, and empty text or null gives an empty list, not an
// error.
it.each<[ToothIdsArray, string[]]>([
  ['[{"tooth_id":"Tooth36"},{"tooth_id":"Tooth11"}]', ['Tooth36', 'Tooth11']],
  ['["Tooth36"]', ['Tooth36']],
  [['Tooth36'], ['Tooth36']],
  ['[{"tooth_id":null},{},null]', []],
  ['[]', []],
  ['', []],
  [null, []],
])('reads %j as the teeth %j', (given, teeth) => {
  expect(renderHook(() => useTreatmentToothIds(given)).result.current).toEqual(teeth);
});

it('counts each tooth of a treatment once', async () => {
  const { db, powersync } = await openTestDatabase();
  // Tooth37 is stored twice under different row ids, so three rows must count as two teeth.
  for (const [index, tooth_id] of (['Tooth36', 'Tooth37', 'Tooth37'] as const).entries()) {
    await db
      .insertInto('treatment_tooth_associations')
      .values({ id: String(index), treatment_id: 'bridge', tooth_id })
      .execute();
  }
  expect(await createBuildTreatmentToothCountQuery('bridge')(db).execute()).toEqual([{ count: 2 }]);
  // An unknown treatment still gives one row, with a count of 0.
  expect(await createBuildTreatmentToothCountQuery('none')(db).execute()).toEqual([{ count: 0 }]);
  await powersync.close();
});
