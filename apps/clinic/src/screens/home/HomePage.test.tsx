/*
 * Checks that text typed into the home page is gone once another clinic is opened. The wrapper
 * keeps the organization's id in state, so that a button can change it while the page stays in its
 * place in the tree.
 */
import { screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { openTestClinic } from '#test/openTestClinic';
import { HomePage } from './HomePage';

function Home() {
  const [organizationId, setOrganizationId] = useState('clinic');
  return (
    <OrganizationProvider value={{ organizationId, allOrganizations: [] } as unknown as OrganizationContextValue}>
      <button type="button" aria-label="العيادة الأخرى" onClick={() => setOrganizationId('other')} />
      <HomePage />
    </OrganizationProvider>
  );
}

it('drops a half-typed task when another clinic is opened', async () => {
  const clinic = await openTestClinic();
  const user = await clinic.show(<Home />);
  // Looked up anew each time, since the change of clinic replaces the input element.
  const box = () => screen.findByRole<HTMLInputElement>('textbox');
  await user.type(await box(), 'طلب قفازات');
  // Without this check, typing that never arrived would also pass the last one.
  expect((await box()).value).toBe('طلب قفازات');
  await user.click(screen.getByRole('button', { name: 'العيادة الأخرى' }));
  expect((await box()).value).toBe('');
  await clinic.close();
});
