/*
 * Checks with a test clinic that the tick box for patients without an age appears once the open
 * clinic has such a patient, and not before.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import PatientAgeFilter from './PatientAgeFilter';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

it('offers to include patients without an age only where the clinic has any', async () => {
  const add = (id: string, organization_id: string, date_of_birth: string | null) =>
    clinic.insert('patient_profiles', { id, organization_id, date_of_birth });
  await add('samer', 'clinic', '1985-01-01');
  // This patient has no date of birth but belongs to another clinic, so it must not bring up the
  // box.
  await add('omar', 'another', null);
  // Once true it stays true, so a box that appears briefly and vanishes is caught as well; a
  // single look at the end would miss it.
  let wasOffered = false;
  const watcher = new MutationObserver(() => {
    wasOffered ||= screen.queryByTestId('age-include-unset') !== null;
  });
  // Watching has to begin before the filter is shown.
  watcher.observe(document.body, { childList: true, subtree: true });
  await clinic.show(<PatientAgeFilter isOpen onClose={vi.fn()} onAgeRangeChange={vi.fn()} />);
  await screen.findByTestId('age-min');
  // Not even while the patients are being read.
  expect(wasOffered).toBe(false);
  // An imported date that doesn't exist.
  await add('rana', 'clinic', '1990-02-31');
  await clinic.sync();
  await screen.findByTestId('age-include-unset');
});
