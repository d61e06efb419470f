/*
 * Runs the paste hook against a stubbed clipboard reader and checks, for each outcome, how often
 * the callback ran and how many questions the alert left in `questions$`.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import { usePasteFromClipboard } from './usePasteFromClipboard';

/**
 * Hoisted because `vi.mock` is moved above the imports and its factory refers to this object; each
 * case then swaps `read`.
 */
const clipboard = vi.hoisted(() => ({ read: async (): Promise<unknown[]> => [] }));
vi.mock('#/records/documents/adding/sources', () => ({ readClipboardAsUploaded: () => clipboard.read() }));

it.each([
  ['adds a copied picture', ['picture'], 1, 0],
  ['does nothing where no picture was copied', [], 0, 0],
  ['says how the clipboard can be read where the browser refuses it', { name: 'NotAllowedError' }, 0, 1],
  ['keeps quiet about any other failure', { name: 'DataError' }, 0, 0],
])('%s', async (_, answer, added, questions) => {
  questions$.set([]);
  clipboard.read = async () => {
    if (Array.isArray(answer)) return answer;
    throw answer;
  };
  const onPaste = vi.fn();
  await renderHook(() => usePasteFromClipboard(onPaste)).result.current();
  expect(onPaste).toHaveBeenCalledTimes(added);
  expect(questions$.get()).toHaveLength(questions);
});
