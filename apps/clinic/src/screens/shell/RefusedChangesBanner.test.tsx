/*
 * Runs the banner against a test clinic's database. One test checks that equal reasons are merged
 * and dismissed together, the other that a dismissal holds even while the database keeps the rows
 * unseen.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import RefusedChangesBanner from './RefusedChangesBanner';

it('shows each reason once, however many rows were refused, and dismisses all with one press', async () => {
  const clinic = await openTestClinic();
  // Four equal messages and one other. `findByText` fails on more than one match, so finding each
  // proves that it is shown once.
  const refusals = ['معالجة', 'معالجة', 'معالجة', 'معالجة', 'دفعة'].map((message, index) => ({
    id: `${index}`,
    client_change_id: index,
    message,
    refused_at: '2026-03-01T09:00:00.000Z',
  }));
  await clinic.db
    .insertInto('refused_changes')
    .values(refusals as never)
    .execute();
  const user = await clinic.show(<RefusedChangesBanner />);
  await screen.findByText('معالجة');
  await screen.findByText('دفعة');
  await user.click(screen.getByText('حسنًا'));
  await act(() => clinic.sync());
  await waitFor(() => expect(screen.queryByTestId('refused-changes')).toBeNull());
  await clinic.close();
});

it('brings back nothing that was dismissed, though the database has not stored that yet', async () => {
  const clinic = await openTestClinic();
  const refuse = (message: string) =>
    clinic.insert('refused_changes', { id: message, message, refused_at: '2026-03-01T09:00:00.000Z' });
  // `raise(IGNORE)` skips the update of the row without an error, so the dismissal never reaches
  // the table and only the component's own state can hide the message.
  await clinic.powersync.execute(
    'CREATE TEMP TRIGGER late BEFORE UPDATE ON ps_data_local__refused_changes BEGIN SELECT raise(IGNORE); END',
  );
  await refuse('معالجة');
  const user = await clinic.show(<RefusedChangesBanner />);
  await user.click(await screen.findByText('حسنًا'));
  // Refused at the same time as the first but with another message, so it counts as new and brings
  // the banner back.
  await refuse('دفعة');
  await clinic.sync();
  await screen.findByText('دفعة');
  await user.click(screen.getByText('حسنًا'));
  // Checked without waiting: the banner must be gone with the press itself, and the first message
  // must not return with the second dismissal.
  expect(screen.queryByTestId('refused-changes')).toBeNull();
  await clinic.close();
});
