/*
 * Exercises the notes tab and a single note against a real test database, from typing to the
 * stored rows. The tests follow a text through the ways it could get lost: leaving the page, a
 * failing write, a change from another device, or a length over the limit. In those cases it must
 * end up in the new-note field while the database keeps what it had. `show` draws the whole tab
 * and returns its input, while `draw` alone serves for a single component.
 */
import type { PermissionChecker } from '@quorvelane/domain/permissions';
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { cleanup, screen, waitFor } from '@testing-library/react';
import { router } from 'expo-router';
import { type ReactNode, Suspense } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { toasts$ } from '#/components/toast';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { hasUnsavedInput, isPageUnsaved } from '#/library/unsavedInput';
import { openTestClinic } from '#test/openTestClinic';
import { type PageTreatment, PageTreatmentProvider } from '../pageTreatment';
import { TreatmentNote } from './TreatmentNote';
import { TreatmentNotes } from './TreatmentNotes';

// Swaps the list for the test version wherever the tab imports it.
vi.mock('#/components/lists/PageList', () => import('#test/pageList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Vitest runs a function returned from `beforeEach` after the test, which closes the database.
  return clinic.close;
});

/**
 * Writes straight to the table, so that a note can be given any author. The treatment id matches
 * the one that `draw` provides; otherwise the tab would not list it.
 */
const addNote = (id: string, body: string, created_by_member_id: string) =>
  clinic.db
    .insertInto('treatment_notes')
    .values({ id, treatment_id: 'crown', body, created_by_member_id, created_at: '2026-01-01' } as never)
    .execute();
const bodies = async () =>
  (await clinic.db.selectFrom('treatment_notes').select('body').execute()).map((row) => row.body);

/**
 * The viewer is the member "me" and the treatment's own doctor. Suspense is needed because the
 * notes are read by a suspending query.
 */
const draw = (children: ReactNode) =>
  clinic.show(
    <PermissionCheckerContext.Provider value={{ memberId: 'me' } as PermissionChecker}>
      <PageTreatmentProvider value={{ id: 'crown', isOwn: true, notes: null } as PageTreatment}>
        <Suspense fallback={null}>{children}</Suspense>
      </PageTreatmentProvider>
    </PermissionCheckerContext.Provider>,
  );
const show = async () => {
  const user = await draw(<TreatmentNotes />);
  return { user, box: await screen.findByTestId<HTMLTextAreaElement>('new-treatment-note') };
};

/**
 * `dispatchEvent` returns false once a listener has prevented a cancelable event, which is how a
 * page asks before it unloads; the negation turns that into true.
 */
const isAskedBeforeReload = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

it('keeps what is being written until it is stored, and lets no reload take it from a page that was left', async () => {
  const first = await show();
  await first.user.type(first.box, 'اللون A2');
  // Unmounting stands for leaving the page, with the text still unsent.
  cleanup();
  // The text still guards against a reload and counts as unsaved input, but no longer as belonging
  // to the open page.
  expect([isAskedBeforeReload(), hasUnsavedInput(), isPageUnsaved()]).toEqual([true, true, false]);
  // Whoever stays is led back to it.
  const opened = vi.spyOn(router, 'navigate');
  // A toast leads back to the note, and its action must open the notes of the very treatment that
  // the text was written for.
  await waitFor(() => expect(toasts$.peek()).toHaveLength(1));
  toasts$.peek()[0]?.action?.onPress();
  expect(opened).toHaveBeenCalledExactlyOnceWith('/treatments/crown/notes');
  // A fresh mount finds the text again, which shows that it outlived the component.
  const { user, box } = await show();
  expect(box.value).toBe('اللون A2');
  await user.type(box, '{Enter}');
  await waitFor(async () => expect(await bodies()).toEqual(['اللون A2']));
  expect(box.value).toBe('');
  // Once the note is stored, nothing is left to hold up a reload.
  expect(isAskedBeforeReload()).toBe(false);
});

it('says that a note was not stored, and keeps its text', async () => {
  const { user, box } = await show();
  // PowerSync records local writes in this queue table, so a trigger that aborts the insert makes
  // the note's own write fail as a full disk would.
  await clinic.powersync.execute(
    'create trigger full before insert on ps_crud begin select raise(abort, "disk full"); end',
  );
  await user.type(box, 'اللون A2{Enter}');
  await screen.findByText(/لم تُحفظ الملاحظة/);
  expect(box.value).toBe('اللون A2');
});

it('lets nobody edit a colleague’s note, but lets members with the right delete it', async () => {
  // One note by the viewer and one by a colleague: the first must offer editing, the second only
  // deletion.
  await addNote('mine', 'اللون A2', 'me');
  await addNote('theirs', 'ألم خفيف', 'huda');
  const { user } = await show();
  await screen.findByTestId('treatment-note-edit-mine');
  expect(screen.queryByTestId('treatment-note-edit-theirs')).toBeNull();
  await user.click(screen.getByTestId('treatment-note-delete-theirs'));
  await user.click(await screen.findByRole('button', { name: 'حذف' }));
  await waitFor(async () => expect(await bodies()).toEqual(['اللون A2']));
});

it('keeps both texts when a note was changed on another device meanwhile', async () => {
  await addNote('mine', 'اللون A2', 'me');
  const { user, box } = await show();
  await user.click(await screen.findByTestId('treatment-note-edit-mine'));
  await user.type(screen.getByTestId('treatment-note-input-mine'), ' فاتح');
  // Changes the stored body after editing began, as a sync from another device would, so that the
  // save no longer finds the text it started from.
  await clinic.db.updateTable('treatment_notes').set({ body: 'اللون A3' }).execute();
  await user.click(screen.getByTestId('treatment-note-save-mine'));
  // The edited text lands in the new-note field, and the other device's version stays in the
  // table.
  await waitFor(() => expect(box.value).toBe('اللون A2 فاتح'));
  expect(await bodies()).toEqual(['اللون A3']);
});

it('leaves the next note open when the one before could not be saved', async () => {
  await addNote('mine', 'اللون A2', 'me');
  await addNote('next', 'ألم خفيف', 'me');
  const { user, box } = await show();
  await user.click(await screen.findByTestId('treatment-note-edit-mine'));
  await user.type(screen.getByTestId('treatment-note-input-mine'), ' فاتح');
  // Limited to the first note, so that only its save is refused and the next one can be edited
  // undisturbed.
  await clinic.db.updateTable('treatment_notes').set({ body: 'اللون A3' }).where('id', '=', 'mine').execute();
  // Opening the next note while the first is still open saves the first, without a click on its
  // save button.
  await user.click(screen.getByTestId('treatment-note-edit-next'));
  await waitFor(() => expect(box.value).toBe('اللون A2 فاتح'));
  // The refusal arrives after the next note has opened, and reporting the end of the first edit
  // must not close it.
  expect(screen.getByTestId('treatment-note-input-next')).toBeTruthy();
});

it('stores a note whose row was out of sight while it was being written', async () => {
  await addNote('mine', 'اللون A2', 'me');
  const author = { author_user_id: null, author_first_name: null, author_last_name: null };
  const note = { id: 'mine', key: 'mine', body: 'اللون A2', created_at: null, created_by_member_id: 'me', ...author };
  // Mounted with editing already on, as when a row is drawn anew after scrolling, so `onBeginEdit`
  // never runs and the comparison has to rely on the body of the first render.
  const user = await draw(<TreatmentNote note={note} isEditing onEditingChange={() => {}} />);
  await user.type(screen.getByTestId('treatment-note-input-mine'), ' فاتح');
  await user.click(screen.getByTestId('treatment-note-save-mine'));
  await waitFor(async () => expect(await bodies()).toEqual(['اللون A2 فاتح']));
});

it('accepts no longer text than the server does', async () => {
  const { user, box } = await show();
  await user.click(box);
  // One character above the limit, the shortest text that must be refused.
  await user.paste('ا'.repeat(MAX_TEXT_LENGTH + 1));
  await user.keyboard('{Enter}');
  await screen.findByText(TOO_LONG_ERROR);
  // The text is neither cut nor cleared, so that the writer can shorten it.
  expect(box.value).toHaveLength(MAX_TEXT_LENGTH + 1);
  expect(await bodies()).toEqual([]);
});
