/*
 * Drives the real history of the test environment with a layer open or closed, and tells by two
 * mocks who got each step: `onBack` for the layer, `pageChanged` for the page. History moves are
 * asynchronous, so each one is awaited before the address is checked.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startBrowserBack } from '#/device/browserBack';
import { useBrowserBack } from './useBrowserBack';

// This environment has no Navigation interface, like many browsers.
startBrowserBack();
const pageChanged = vi.fn();
const onBack = vi.fn();

beforeEach(() => {
  window.addEventListener('popstate', pageChanged);
  // Pushed anew for each test, which therefore starts at /patients/2 with two pages behind it.
  for (const path of ['/patients', '/patients/1', '/patients/2']) history.pushState({ id: path }, '', path);
});
afterEach(() => {
  window.removeEventListener('popstate', pageChanged);
  vi.clearAllMocks();
});

it('calls `onBack` of the open layer, and leaves the page and its history entry in place', async () => {
  const { rerender } = renderHook(({ isOpen }) => useBrowserBack(isOpen, onBack), { initialProps: { isOpen: true } });
  // `onBack` closes nothing here, so the same layer must catch the second press too.
  for (const presses of [1, 2]) {
    history.back();
    await waitFor(() => expect(onBack).toHaveBeenCalledTimes(presses));
    expect(location.pathname).toBe('/patients/2');
  }
  expect(pageChanged).not.toHaveBeenCalled();

  rerender({ isOpen: false });
  history.back();
  await waitFor(() => expect(pageChanged).toHaveBeenCalledOnce());
  expect([location.pathname, history.state.id]).toEqual(['/patients/1', '/patients/1']);

  // A step forward is caught as well: the third call comes, and the page stays at /patients/1.
  rerender({ isOpen: true });
  history.forward();
  await waitFor(() => expect(onBack).toHaveBeenCalledTimes(3));
  expect(location.pathname).toBe('/patients/1');
});

it('lets the application itself go back beneath an open layer', async () => {
  renderHook(() => useBrowserBack(true, onBack));
  history.go(-2);
  await waitFor(() => expect(pageChanged).toHaveBeenCalledOnce());
  expect(location.pathname).toBe('/patients');
  expect(onBack).not.toHaveBeenCalled();
});
