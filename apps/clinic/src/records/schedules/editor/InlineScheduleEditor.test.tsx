/*
 * Drives the inline editor as a page around it would: it renders the editor for one clinic, acts
 * on it, and saves through the handle instead of a button. Results are checked in the two tables
 * of working hours and by the callback. The flag for members' own hours is shared by the whole
 * module, so it is switched on before each test and off again afterwards.
 */
import { act, screen } from '@testing-library/react';
import { type ComponentProps, createRef } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { InlineScheduleEditor } from './InlineScheduleEditor';

type Props = ComponentProps<typeof InlineScheduleEditor>;

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const onSaved = vi.fn();
beforeEach(async () => {
  clinic = await openTestClinic();
  isMemberSchedulesEnabled$.set(true);
  onSaved.mockClear();
  await addMember(clinic.db, { id: 'm-samer', user_id: 'samer' });
});
afterEach(async () => {
  await clinic.close();
  isMemberSchedulesEnabled$.set(false);
});

/**
 * The selected clinic is given apart from the one being edited, which is always "clinic" unless
 * the props replace it; a test can so make the two differ.
 */
const open = async (props: Partial<Props>, selected: string | null = 'clinic') => {
  const handleRef = createRef<{ submit: () => unknown }>();
  const user = await clinic.show(
    <OrganizationProvider value={{ organizationId: selected } as OrganizationContextValue}>
      <UserProvider value={{ userId: 'samer' } as UserContextValue}>
        <InlineScheduleEditor
          organizationId="clinic"
          subject="clinic"
          onSaved={onSaved}
          handleRef={handleRef}
          {...props}
        />
      </UserProvider>
    </OrganizationProvider>,
  );
  // While the handle is null, saving does nothing and does not throw, so tests may call it in
  // states where no form is mounted.
  return { user, save: () => act(async () => void (await handleRef.current?.submit())) };
};
const clinicRows = () => clinic.db.selectFrom('organization_work_schedules').selectAll().execute();
const memberRows = () => clinic.db.selectFrom('member_work_schedules').selectAll().execute();

it('proposes a week to a clinic that has none, and saves it when the page says so', async () => {
  const clinicPreset = { workingDays: ['sunday', 'monday'], shifts: [{ start: '09:00', end: '14:00' }] } as const;
  const { save } = await open({ clinicPreset });
  // Two working days with one shift each give two equal texts: 14:00 is shown as 2:00, with
  // invisible direction marks around the dash.
  expect(await screen.findAllByText('9:00 –\u2060\u200f 2:00')).toHaveLength(2);
  // The inline editor has no save button of its own; only the handle submits.
  expect(screen.queryByTestId('schedule-save')).toBeNull();
  await save();
  expect(onSaved).toHaveBeenCalledOnce();
  expect((await clinicRows()).map((row) => [row.organization_id, row.day_of_week, row.ends_at])).toEqual([
    ['clinic', 'sunday', '14:00:00'],
    ['clinic', 'monday', '14:00:00'],
  ]);
});

// In both cases the ids differ, so only a spinner is drawn, the handle stays null and the save
// reaches no form.
it.each([null, 'other'])('neither shows nor saves anything while clinic %s is the selected one', async (selected) => {
  const { save } = await open({}, selected);
  expect(screen.queryByTestId('inline-schedule-clinic')).toBeNull();
  await save();
  expect(await clinicRows()).toEqual([]);
  expect(onSaved).not.toHaveBeenCalled();
});

it("gives the viewer hours of their own, which can begin with the clinic's", async () => {
  await clinic.insert('organization_work_schedules', {
    ...{ id: 'c1', organization_id: 'clinic', day_of_week: 'monday', starts_at: '09:00:00', ends_at: '17:00:00' },
  });
  const { user, save } = await open({ subject: 'member' });
  await user.click(await screen.findByTestId('member-hours-custom'));
  await save();
  // Hours of one's own without any period are refused. That the callback ran just once by the end
  // shows that this first attempt did not count as a save.
  expect(screen.getByRole('alert').textContent).toContain('لم تُحدَّد أي فترة دوام');
  await user.click(screen.getByTestId('member-hours-copy-clinic'));
  await save();
  expect(onSaved).toHaveBeenCalledOnce();
  // The copy is stored under the member's id, and the clinic's single row stays as it was.
  expect(await memberRows()).toMatchObject([{ organization_association_id: 'm-samer', day_of_week: 'monday' }]);
  expect(await clinicRows()).toMatchObject([{ id: 'c1' }]);
});

it('draws nothing for a member where members have no hours of their own', async () => {
  isMemberSchedulesEnabled$.set(false);
  await open({ subject: 'member' });
  // Nothing would be found before the data are there either, so the test syncs before it looks for
  // the editor.
  await clinic.sync();
  expect(screen.queryByTestId('inline-schedule-member')).toBeNull();
});
