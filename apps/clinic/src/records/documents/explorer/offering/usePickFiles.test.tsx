/*
 * Replaces the file picker with a stub that throws or returns a file, and checks that the hook
 * alerts in the first case and calls back in the second.
 */
import { renderHook } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import { usePickFiles } from './usePickFiles';

const picker = vi.hoisted(() => ({ pick: async (): Promise<unknown[]> => [] }));
vi.mock('#/records/documents/adding/sources', () => ({ pickFilesAsUploaded: () => picker.pick() }));

// The questions are shared module state, so one left by an earlier test would falsify the count.
beforeEach(() => questions$.set([]));

it('shows an alert when the phone cannot read the chosen files', async () => {
  const onPick = vi.fn();
  const { result } = renderHook(() => usePickFiles(onPick));
  picker.pick = async () => {
    throw new Error('FileNotFoundException');
  };
  await result.current();
  expect([onPick.mock.calls.length, questions$.get().length]).toEqual([0, 1]);
});

it('hands over the chosen files', async () => {
  const onPick = vi.fn();
  const { result } = renderHook(() => usePickFiles(onPick));
  picker.pick = async () => ['letter'];
  await result.current();
  expect(onPick).toHaveBeenCalledWith(['letter']);
});
