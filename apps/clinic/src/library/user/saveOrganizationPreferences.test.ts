/*
 * Checks against a real test database that saving merges into a clinic's single row and doesn't
 * touch another clinic's.
 */
import { expect, it, onTestFinished } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { saveOrganizationPreferences } from './saveOrganizationPreferences';

it('keeps one row for a clinic, also when two things are set at once', async () => {
  const { db, powersync } = await openTestDatabase();
  onTestFinished(() => powersync.close());
  await saveOrganizationPreferences(db, 'yasmin', { primary_hex_color: '#112233' });
  // Neither call finds a row beforehand. If both looked before either had written, the clinic
  // would end up with two.
  await Promise.all([
    saveOrganizationPreferences(db, 'noor', { primary_hex_color: '#3b82f6' }),
    saveOrganizationPreferences(db, 'noor', { hour_cycle: 'h24' }),
  ]);
  // Null is a value to store, not a field to skip; `hour_cycle` has to survive it.
  await saveOrganizationPreferences(db, 'noor', { primary_hex_color: null });
  const rows = await db
    .selectFrom('organization_preferences')
    .orderBy('organization_id')
    .select(['organization_id', 'primary_hex_color', 'hour_cycle'])
    .execute();
  expect(rows).toEqual([
    { organization_id: 'noor', primary_hex_color: null, hour_cycle: 'h24' },
    { organization_id: 'yasmin', primary_hex_color: '#112233', hour_cycle: null },
  ]);
});
