import { screen } from '@testing-library/react';
import { it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { NoTreatments } from './NoTreatments';

it.each([
  ['none', [], 'لا معالجات لهذا المريض'],
  ['none of the only ones that the member sees', ['non_own_treatments.read_basic'], 'لا معالجات لك مع هذا المريض'],
])('tells whoever adds treatments that there are %s', async (_, refused, title) => {
  const clinic = await openTestClinic();
  for (const right of refused) clinic.refused.add(right);
  await clinic.show(<NoTreatments isFiltered={false} onClearFilters={() => {}} onAdd={() => {}} />);
  await screen.findByText(title);
  screen.getByTestId('add-first-treatment');
  await clinic.close();
});
