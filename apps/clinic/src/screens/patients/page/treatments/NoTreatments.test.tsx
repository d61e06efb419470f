/*
 * Tests that the empty list names the right reason, depending on whether the member may read
 * colleagues' treatments, and that both cases offer to add a first one.
 */
import { screen } from '@testing-library/react';
import { it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { NoTreatments } from './NoTreatments';

it.each([
  ['no treatments', [], 'لا معالجات لهذا المريض'],
  ['none among those that the member may read', ['non_own_treatments.read_basic'], 'لا معالجات لك مع هذا المريض'],
])('says that there are %s, and offers to add one', async (_, refused, title) => {
  const clinic = await openTestClinic();
  // Refused before showing, so that the first render already has the right.
  for (const right of refused) clinic.refused.add(right);
  await clinic.show(<NoTreatments isFiltered={false} onClearFilters={() => {}} onAdd={() => {}} />);
  await screen.findByText(title);
  // Throws if the button is missing, so it needs no `expect`.
  screen.getByTestId('add-first-treatment');
  await clinic.close();
});
