/*
 * Drives the gallery by clicks and keys inside a test clinic and watches four things: the
 * toolbar's text, the ids passed to `onChange`, the tracked views and the pinned files. `Tab`
 * plays the surrounding page and applies a change of document only after a delay, so the tests
 * catch a gallery that waits for its address or is pulled back by an old one.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { system$ } from '#/library/data/system';
import { pause } from '#/utils/pause';
import { openTestClinic } from '#test/openTestClinic';
import type { ExplorerDocument } from '../ExplorerDocument';
import { DocumentsGallery } from './DocumentsGallery';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

/**
 * Only the first has a `taken_at`, so its toolbar speaks of when it was taken and the others' of
 * when they were added.
 */
const documents = ['بانوراما', 'ذروية ٣٦', 'تقرير'].map((name, place) => ({
  id: `document-${place}`,
  file_id: `file-${place}`,
  patient_profile_id: 'patient',
  name,
  mime_type: 'application/pdf',
  size_bytes: 2_420_000,
  created_at: '2026-12-12T10:45:00Z',
  taken_at: place === 0 ? '2025-01-02T08:00:00Z' : null,
})) as ExplorerDocument[];

/**
 * The files pinned at the moment; the function that `pinForViewing` returns takes one out again.
 */
const held = new Set<string>();
const pinForViewing = (fileId: string) => {
  held.add(fileId);
  return () => held.delete(fileId);
};

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Changes the opened clinic's system in place, so it has to come after `openTestClinic`.
  Object.assign(system$.peek() as object, { ensureDocuments: async () => ({ pinForViewing }) });
});
afterEach(async () => {
  toasts$.set([]);
  await clinic.close();
});

let remove: (...places: number[]) => void;
const changes = vi.fn();

/** Changes `documentId` a little later than it is told, as the page's address does. */
function Tab({ opened = 'document-1' }: { opened?: string }) {
  const [documentId, setDocumentId] = useState<string | null>(null);
  const [shown, setShown] = useState(documents);
  // Places refer to the full list and not to what is left, so `remove(1)` followed by `remove(0,
  // 2)` empties it.
  remove = (...places) => setShown((all) => all.filter((document) => !places.includes(documents.indexOf(document))));
  const change = (id: string | null) => {
    changes(id);
    // Late changes are not cancelled: three quick keys give three updates, each landing 30 ms
    // after its own call.
    setTimeout(() => setDocumentId(id), 30);
  };
  return (
    <>
      <button type="button" aria-label="الخلية" onClick={() => setDocumentId(opened)} />
      <DocumentsGallery documents={shown} documentId={documentId} onChange={change} onDownload={async () => {}} />
    </>
  );
}

const open = async (opened?: string) => {
  changes.mockClear();
  const user = await clinic.show(<Tab opened={opened} />);
  await user.click(screen.getByRole('button', { name: 'الخلية' }));
  return user;
};
const title = () => screen.getByTestId('viewer-toolbar').textContent;
const viewed = () => clinic.track.mock.calls.map(([, { documentId }]) => documentId);

it('turns pages by keys, tracks each document, keeps its file meanwhile, and gives the focus back', async () => {
  const user = await open();
  expect(title()).toContain('ذروية ٣٦أُضيفت');
  await waitFor(() => expect([...held]).toEqual(['file-1']));

  // Faster than the address follows.
  await user.keyboard('{ArrowLeft}{ArrowRight}{ArrowRight}');
  // Arabic runs from right to left, so the left arrow goes forward: from document 1 to 2, then
  // back to 1 and to 0.
  expect(title()).toContain('بانوراماالتُقطت');
  expect(title()).toContain('2.42');
  expect(screen.queryByRole('button', { name: 'السابق' })).toBeNull();
  await waitFor(() => expect(changes).toHaveBeenLastCalledWith('document-0'));
  // Longer than the delay of 30 ms, so every late address has arrived by now and none may have
  // moved the page.
  await act(() => pause(60));
  expect(title()).toContain('بانوراما');
  // Document 1 is there twice, since coming back to it is another view.
  expect(viewed()).toEqual(['document-1', 'document-2', 'document-1', 'document-0']);

  await user.keyboard('{Escape}');
  await waitFor(() => expect(changes).toHaveBeenLastCalledWith(null));
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: 'الخلية' })));
  // Closing must release the last pin too.
  expect([...held]).toEqual([]);
});

it('goes on to the next document when another device deletes the shown one, and closes after the last', async () => {
  await open();
  act(() => remove(1));
  // With place 1 gone, the document that followed it takes over at once, before the address has
  // changed.
  expect(title()).toContain('تقرير');
  expect(toasts$.peek().map(({ text }) => text)).toEqual(['حُذف الملف الذي كان معروضًا.']);
  await waitFor(() => expect(changes).toHaveBeenLastCalledWith('document-2'));
  // Nothing is left to go on to, so the gallery has to close and report null.
  act(() => remove(0, 2));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await waitFor(() => expect(changes).toHaveBeenLastCalledWith(null));
});

it('stays closed when the address names an unknown document', async () => {
  await open('somebody-elses');
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(clinic.track).not.toHaveBeenCalled();
});
