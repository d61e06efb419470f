/*
 * Drives the whole editor against a test clinic's database and checks what a save leaves in its
 * tables. The hooks below open a fresh clinic with one member, samer, before each test and close
 * it afterwards. A test usually inserts clinic hours, calls `open`, clicks through controls by
 * test ID and then reads the tables or the notices. Changes by a colleague are written straight to
 * the database and reach the open editor through `clinic.sync()`, so whatever follows a sync has
 * to be awaited.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Button } from '#/components/Button';
import { ViewportProvider } from '#/components/viewport';
import { questions$ } from '#/device/alert/questions';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import ScheduleEditorLayer from './ScheduleEditorLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  isMemberSchedulesEnabled$.set(true);
  await addMember(clinic.db, { id: 'samer', first_name: 'سامر' });
});
// The flag and the list of questions live outside the clinic and would leak into the next test.
// One test ends with its question still open.
afterEach(async () => {
  await clinic.close();
  isMemberSchedulesEnabled$.set(false);
  questions$.set([]);
});

/**
 * The id is fixed, so that a test can tell a row that was kept from one that was deleted and
 * written anew.
 */
const clinicHours = (id: string, day_of_week: string, ends_at = '17:00:00') => ({
  ...{ id, organization_id: 'clinic', day_of_week, starts_at: '09:00:00', ends_at },
});
/**
 * Opens the clinic on two days and leaves the other five closed. The counts of closed days below
 * rest on this.
 */
const openHours = () =>
  clinic.insert('organization_work_schedules', clinicHours('c1', 'saturday'), clinicHours('c2', 'sunday'));

/**
 * Keeps the layer mounted while it is closed, so that state held in it, such as the selected
 * member, is still there when it is opened again.
 */
function Page() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <Button onPress={() => setIsOpen(true)} testID="open" />
      <ScheduleEditorLayer isOpen={isOpen} onClose={() => setIsOpen(false)} />
    </>
  );
}
/**
 * Renders the editor for the user `owner` and returns the simulated user.
 */
const open = async () => {
  const user = await clinic.show(
    <UserProvider value={{ userId: 'owner' } as UserContextValue}>
      <ViewportProvider width={1440} height={900}>
        <Page />
      </ViewportProvider>
    </UserProvider>,
  );
  // The days appear asynchronously. Without this wait, the first click of a test could come before
  // there is anything to click.
  await screen.findByTestId('editable-accordion-toggle-saturday');
  return user;
};

const at = (testID: string) => screen.getByTestId(testID);
/**
 * Queries instead of getting, because `getByTestId` throws when the element is absent.
 */
const isThere = (testID: string) => screen.queryByTestId(testID) !== null;
const isDisabled = (testID: string) => at(testID).getAttribute('aria-disabled') === 'true';
/**
 * Reads the table and not the form, so it proves what was really saved. The rows are sorted
 * because the query asks for no order.
 */
const storedOf = async (member: string) => {
  const rows = await clinic.db
    .selectFrom('member_work_schedules')
    .where('organization_association_id', '=', member)
    .selectAll()
    .execute();
  return rows.map(({ day_of_week, ends_at }) => `${day_of_week} ${ends_at}`).sort();
};

it("gives a member the clinic's week, clears it and undoes that, and saves both weeks together", async () => {
  await openHours();
  const user = await open();
  await user.click(at('editable-accordion-toggle-sunday'));
  await user.click(at('org-schedule-day-sunday-closed'));
  expect(at('schedule-save').textContent).toBe('حفظ');

  // Scrolls away from the top first; otherwise the reset on changing the subject could not be
  // seen.
  at('schedule-hours').scrollTop = 100;
  await user.click(at('schedule-subject-list-item-samer'));
  expect(at('schedule-hours').scrollTop).toBe(0);
  await user.click(at('member-hours-custom'));
  // Choosing own hours doesn't show any days yet: the week of a member begins with a copy or with
  // an explicit empty start.
  expect(isThere('editable-accordion-toggle-saturday')).toBe(false);
  await user.click(at('member-hours-copy-clinic'));
  // Copying is pointless while both weeks are equal. The copy takes the clinic's week as edited in
  // the form, with Sunday already closed, which is why only Saturday is stored for samer at the
  // end.
  expect(isDisabled('member-hours-copy-clinic')).toBe(true);
  // The button counts changed weeks, not changed days: the clinic's and samer's make two.
  expect(at('schedule-save').textContent).toBe('حفظ الكل (2)');
  await waitFor(() => expect(isDisabled('org-schedule-undo')).toBe(false));
  expect(at('member-hours-clear').textContent).toBe('تفريغ كل الجدول');
  // The same button clears a week that has begun and starts an empty one otherwise, so its text
  // shows which state the editor is in.
  await user.click(at('member-hours-clear'));
  expect(isDisabled('member-hours-copy-clinic')).toBe(false);
  expect(at('member-hours-clear').textContent).toBe('البدء بجدول فارغ');
  // Changes that follow each other sooner are undone as one step.
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  // Takes back the clearing alone. The copied week returns, and the clinic's closed Sunday stays
  // edited.
  await user.click(at('org-schedule-undo'));
  await user.click(at('schedule-save'));
  await waitFor(() => expect(isThere('schedule-editor')).toBe(false));
  expect(await storedOf('samer')).toEqual(['saturday 17:00:00']);
  // Sunday's row c2 is deleted, while Saturday's keeps its id c1.
  expect(await clinic.db.selectFrom('organization_work_schedules').select('id').execute()).toEqual([{ id: 'c1' }]);
});

it('stays with the edited member when another one joins, and when it is opened again', async () => {
  await openHours();
  const user = await open();
  await user.click(at('schedule-subject-list-item-samer'));
  await user.click(at('member-hours-custom'));
  await user.click(at('member-hours-copy-clinic'));
  // Ahmad is sorted before samer, which moves samer from index 1 to index 2 while his week has
  // unsaved edits.
  await addMember(clinic.db, { id: 'ahmad', first_name: 'أحمد' });
  await clinic.sync();
  const rows = () => screen.getAllByTestId(/^schedule-subject-list-item-/).map(({ textContent }) => textContent);
  await waitFor(() => expect(rows()).toEqual(['العيادة', 'أأحمد', 'سسامر']));
  expect(isThere('schedule-subject-list-dirty-samer')).toBe(true);
  // This edit comes after the move. Had the editor held on to the old index, it would have gone to
  // ahmad, whose stored hours are checked to be empty below.
  await user.click(at('editable-accordion-toggle-sunday'));
  await user.click(at('org-schedule-day-sunday-closed'));
  await user.click(at('schedule-save'));
  await waitFor(() => expect(isThere('schedule-editor')).toBe(false));
  expect(await storedOf('samer')).toEqual(['saturday 17:00:00']);
  expect(await storedOf('ahmad')).toEqual([]);

  // Finding a control for members shows that the layer did not fall back to the clinic.
  await user.click(at('open'));
  expect(await screen.findByTestId('member-hours-custom')).toBeTruthy();
});

it('says that a colleague has saved other hours meanwhile, and takes those over if wanted', async () => {
  await openHours();
  const user = await open();
  await user.click(at('editable-accordion-toggle-sunday'));
  await user.click(at('org-schedule-day-sunday-closed'));
  await user.click(at('schedule-subject-list-item-samer'));
  expect(isThere('schedule-changed-meanwhile')).toBe(false);
  // Without a `where`, this changes both days. The clinic's week now differs from the one on which
  // the edit of Sunday was based.
  await clinic.db.updateTable('organization_work_schedules').set({ ends_at: '13:00:00' }).execute();
  await clinic.sync();
  // The notice names the clinic although samer is the one being shown.
  expect((await screen.findByTestId('schedule-changed-meanwhile')).textContent).toContain('العيادة');

  await user.click(at('schedule-show-changed'));
  // The viewer's own edits are still in place: with Sunday closed, six of seven days are.
  expect(screen.getAllByText('العيادة مغلقة')).toHaveLength(6);
  await user.click(at('schedule-take-stored'));
  // Now both stored days are back, with the colleague's end at one. The invisible characters
  // around the dash belong to the text, which is matched exactly.
  expect(screen.getAllByText('9:00 –\u2060\u200f 1:00')).toHaveLength(2);
  expect(isThere('schedule-changed-meanwhile')).toBe(false);
});

it('proposes hours to a clinic without any, which members must wait for, and asks before edits are lost', async () => {
  const user = await open();
  await user.click(at('schedule-subject-list-item-samer'));
  expect(isDisabled('member-hours-custom')).toBe(true);
  await user.click(at('member-hours-go-to-clinic'));
  expect(screen.getByText('9:00 –\u2060\u200f 5:00')).toBeTruthy();
  // What was only proposed is nothing to lose.
  await user.click(at('layer-close-button'));
  await waitFor(() => expect(isThere('schedule-editor')).toBe(false));

  await user.click(at('open'));
  await user.click(await screen.findByTestId('editable-accordion-toggle-saturday'));
  await user.click(at('org-schedule-day-saturday-closed'));
  await user.click(at('schedule-subject-list-item-samer'));
  // The edit is in the clinic's week while samer is shown, so the question must consider more than
  // the visible subject.
  await user.click(at('layer-close-button'));
  expect(await screen.findByTestId('question-dialog')).toBeTruthy();
});

it('shows what the viewer may not change, without the means to', async () => {
  await openHours();
  clinic.refused.add('organization_settings.edit');
  const user = await open();
  expect(at('schedule-read-only').textContent).toContain('دوام العيادة');
  // The day can still be unfolded to look at its hours; just its switch is disabled.
  await user.click(at('editable-accordion-toggle-saturday'));
  expect(isDisabled('org-schedule-day-saturday-closed')).toBe(true);
  // The right to change members' hours is separate from the refused one.
  await user.click(at('schedule-subject-list-item-samer'));
  expect(isThere('schedule-read-only')).toBe(false);
  expect(isDisabled('member-hours-custom')).toBe(false);

  await clinic.db.deleteFrom('organization_work_schedules').execute();
  await clinic.sync();
  await screen.findByTestId('member-hours-clinic-required');
  // Sending this viewer to the clinic's week would not help, as they can't set its hours.
  expect(isThere('member-hours-go-to-clinic')).toBe(false);
});

it('reverts edits for which the right was taken away meanwhile, so that all others can be saved', async () => {
  await openHours();
  const user = await open();
  await user.click(at('editable-accordion-toggle-sunday'));
  await user.click(at('org-schedule-day-sunday-closed'));
  await user.click(at('schedule-subject-list-item-samer'));
  await user.click(at('member-hours-custom'));
  await user.click(at('member-hours-copy-clinic'));
  clinic.refused.add('organization_settings.edit');
  await clinic.db.updateTable('organization_work_schedules').set({ ends_at: '13:00:00' }).execute();
  // The new member serves as a signal. Once ahmad is listed, the sync has arrived, so the absence
  // of the notice below is not merely a check made too early.
  await addMember(clinic.db, { id: 'ahmad' });
  await clinic.sync();
  await screen.findByTestId('schedule-subject-list-item-ahmad');
  // These edits can't be saved any more, so they can't replace the colleague's hours.
  expect(isThere('schedule-changed-meanwhile')).toBe(false);
  // One forbidden week blocks the save as a whole, samer's permitted one included.
  await user.click(at('schedule-save'));
  expect((await screen.findByTestId('form-error')).textContent).toContain('لا تملك صلاحية تعديل دوام العيادة');
  await user.click(at('schedule-subject-list-item-clinic'));
  await user.click(at('schedule-revert'));
  expect(isThere('schedule-revert')).toBe(false);
  await user.click(at('schedule-save'));
  await waitFor(() => expect(isThere('schedule-editor')).toBe(false));
  // Samer's copy keeps its end at 17:00 although the clinic's was moved to 13:00 in between. The
  // clinic's two rows remain, as closing Sunday was reverted.
  expect(await storedOf('samer')).toEqual(['saturday 17:00:00']);
  expect(await clinic.db.selectFrom('organization_work_schedules').select('id').execute()).toHaveLength(2);
});
