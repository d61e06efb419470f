/*
 * Checks that the alert depends on the clinic having left the user's list, not on the shown clinic
 * having changed. The provider's value is replaced between renders, as when the server's answer
 * changes.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { showAlert } from '#/device/alert';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { useTellOfLostClinic } from './useTellOfLostClinic';

vi.mock('#/device/alert', () => ({ showAlert: vi.fn() }));

it('alerts a user whose clinic is gone, but not one who chose another clinic', () => {
  let value = {} as OrganizationContextValue;
  const work = (organizationId: string, ...clinics: string[]) => {
    const allOrganizations = clinics.map((name) => ({ id: name, name }));
    value = { organizationId, allOrganizations } as OrganizationContextValue;
  };
  work('النور', 'النور', 'الياسمين');
  const { rerender } = renderHook(useTellOfLostClinic, {
    wrapper: ({ children }) => <OrganizationProvider value={value}>{children}</OrganizationProvider>,
  });
  // Both clinics remain in the list here, so this switch and the one back count as the user's
  // choice.
  work('الياسمين', 'النور', 'الياسمين');
  rerender();
  work('النور', 'النور', 'الياسمين');
  rerender();
  expect(showAlert).not.toHaveBeenCalled();
  // Now the shown clinic leaves the list, and the alert names both the lost clinic and its
  // replacement.
  work('الياسمين', 'الياسمين');
  rerender();
  expect(showAlert).toHaveBeenCalledExactlyOnceWith('لم تعد «النور» متاحة لك', 'يعرض التطبيق الآن «الياسمين».');
});
