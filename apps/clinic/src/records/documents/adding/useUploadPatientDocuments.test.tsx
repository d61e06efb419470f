/*
 * Checks that files being added hold up a reload even after the hook that added them is unmounted.
 * `addPatientDocuments` is replaced by a mock that never settles a file, so the test itself
 * decides when adding is over.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { hasUnsavedInput, isPageUnsaved } from '#/library/unsavedInput';
import { addPatientDocuments } from './addPatientDocuments';
import type { UploadedFile } from './UploadedFile';
import { useUploadPatientDocuments } from './useUploadPatientDocuments';

vi.mock('./addPatientDocuments', () => ({ addPatientDocuments: vi.fn() }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => ({}) }));
vi.mock('#/library/user/userContext', () => ({ useUser: () => ({ userId: 'rana' }) }));
vi.mock('#/library/user/organizationContext', () => ({ useOrganization: () => ({ organizationId: 'clinic' }) }));
vi.mock('#/library/tracking/useTracking', () => ({ useTracking: () => ({}) }));

it('lets no reload take photos that are still being added, though their page was left', async () => {
  // `dispatchEvent` returns false once a listener has prevented the default, which is how a page
  // asks before it unloads.
  const isAskedBeforeReload = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const { result, unmount } = renderHook(() => useUploadPatientDocuments({ patientId: 'layan' }));
  void result.current.upload([{ name: 'ابتسامة.jpg' } as UploadedFile]);
  unmount();
  // The input counts as unsaved, but not as the page's own: adding outlives the page, so leaving
  // it loses nothing.
  expect([isAskedBeforeReload(), hasUnsavedInput(), isPageUnsaved()]).toEqual([true, true, false]);
  const [, files = [], , onSettled] = vi.mocked(addPatientDocuments).mock.calls[0] ?? [];
  // False means "not added": the file leaves the list without an event, for which the mocked
  // tracking has no function.
  for (const file of files) onSettled?.(file, false);
  expect([isAskedBeforeReload(), hasUnsavedInput()]).toEqual([false, false]);
});
