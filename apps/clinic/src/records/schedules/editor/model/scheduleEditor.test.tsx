/*
 * Drives the schedule editor as its user would and checks both sides of it: the weeks the form
 * holds, and the rows in the test clinic's database. Each render of the body puts the form, the
 * fresh hours, the history and the save action into `editor`, so a test reads them anew after
 * every action. A test mostly inserts rows, opens the editor, edits, and lets a colleague's write
 * arrive past the form. Where undo matters, it waits between edits so that they become steps of
 * their own.
 */
import { act, screen } from '@testing-library/react';
import { useState } from 'react';
import { useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { hasEntries } from '#/components/forms/fieldKit/fillIn';
import { useSubmitProps } from '#/components/forms/fieldKit/useSubmitProps';
import { isMemberSchedulesEnabled$ } from '#/library/flags/featureFlags';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import type { ClinicPreset, ScheduleSegment, ScheduleSubject } from '#/records/schedules/week/scheduleWeek';
import { useScheduleSubjects } from '#/records/schedules/week/useScheduleSubjects';
import { Temporal } from '#/utils/plainDates';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { DayStatusReconciler } from '../list/DayStatusReconciler';
import { ScheduleBlurNormalizer } from '../list/ScheduleBlurNormalizer';
import { ScheduleListEditor } from '../list/ScheduleListEditor';
import { useFreshHours } from './useFreshHours';
import { useLeadToFaults } from './useLeadToFaults';
import { useScheduleEditorModel } from './useScheduleEditorModel';
import { useScheduleHistory } from './useScheduleHistory';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  isMemberSchedulesEnabled$.set(true);
  // The mock is shared by the whole module. Without this, the checks that it was called once, or
  // not at all, would count the saves of earlier tests.
  onSaved.mockClear();
});
afterEach(async () => {
  await clinic.close();
  isMemberSchedulesEnabled$.set(false);
});

/** What the editor works with, as it was drawn last. */
let editor: ReturnType<typeof useEditor>;
const onSaved = vi.fn();

/**
 * The index is looked up by member at each render, in the list the form holds. It therefore
 * follows the member when others join or leave, and is -1 while the form doesn't hold the member.
 */
const useEditor = (model: ReturnType<typeof useScheduleEditorModel>, shown: string | null) => {
  const form = useForm();
  const hours = useFreshHours(model);
  const index = hours.subjects.findIndex(({ memberId }) => memberId === shown);
  return { model, form, hours, index, history: useScheduleHistory(index), save: useSubmitProps().onPress };
};

/**
 * Set while the body renders, so it can be called only after `open`. Null shows the clinic's week.
 */
let show: (memberId: string | null) => void;
const Body = ({ model }: { model: ReturnType<typeof useScheduleEditorModel> }) => {
  const [shown, setShown] = useState<string | null>(null);
  show = setShown;
  editor = useEditor(model, shown);
  useLeadToFaults(shown, setShown);
  return (
    <>
      <DayStatusReconciler subjectIndex={editor.index} />
      <ScheduleBlurNormalizer subjectIndex={editor.index} />
      <ScheduleListEditor subjectIndex={editor.index} canEdit />
      <FormError />
    </>
  );
};

/**
 * The model is made outside the form because it supplies the form's configuration. The body must
 * be inside, since its hooks ask for the form around them.
 */
const Editor = ({ clinicPreset }: { clinicPreset?: ClinicPreset }) => {
  const model = useScheduleEditorModel(useScheduleSubjects(), { onSaved, clinicPreset });
  return (
    <EnhancedForm {...model.formConfig}>
      <Body model={model} />
    </EnhancedForm>
  );
};

/** Waits until what is stored has been read and drawn. */
const sync = async () => {
  await clinic.sync();
  // The timer lets promises that are still pending settle within `act`, so the updates they cause
  // are drawn before the test goes on.
  await act(() => new Promise((resolve) => setTimeout(resolve, 0)));
};
const open = async (clinicPreset?: ClinicPreset) => {
  const user = await clinic.show(
    <UserProvider value={{ userId: 'owner' } as UserContextValue}>
      <Editor clinicPreset={clinicPreset} />
    </UserProvider>,
  );
  // Until the rows have been read the form holds no subjects, and an edit would find no index to
  // go to.
  await sync();
  return user;
};

/**
 * "14:00-16:00" becomes a start of 14:00 and an end of 16:00. The text is also the id, so two
 * equal texts would give two periods with the same id.
 */
const period = (text: string): ScheduleSegment => {
  const [start = '', end = ''] = text.split('-');
  return { id: text, start: Temporal.PlainTime.from(start), end: Temporal.PlainTime.from(end) };
};

/** "saturday 09:00-12:00" for each period. */
const weekOf = (subject: ScheduleSubject | undefined) =>
  subject?.days.flatMap(({ day, segments }) =>
    segments.map(({ start, end }) => `${day} ${start?.toString().slice(0, 5)}-${end?.toString().slice(0, 5)}`),
  );
/**
 * Reads the form, not the database; `stored` does the opposite. A member the form doesn't hold
 * gives undefined, while one without periods gives an empty list.
 */
const held = (memberId: string | null) =>
  weekOf(editor.hours.subjects.find((subject) => subject.memberId === memberId));

/** Gives the shown subject these periods on its first day, as somebody would. */
const edit = (...periods: string[]) =>
  act(async () => editor.form.change(`subjects[${editor.index}].days[0].segments`, periods.map(period)));
/**
 * Waits for the promise of the action as well, so after a save both the writing and the drawing
 * that follows are done.
 */
const press = (action: () => unknown) => act(async () => void (await action()));
/**
 * Waits 300 ms of real time, so that the edits before and after it are undone separately. While a
 * time is being typed the wait alone doesn't split the step, as a test below shows.
 */
const endStep = () => act(() => new Promise((resolve) => setTimeout(resolve, 300)));

/**
 * "09:00-17:00" becomes 09:00:00 and 17:00:00, always on a Saturday. Whose hours they are comes
 * with `more`.
 */
const hoursRow = (id: string, time: string, more: object = {}) => {
  const [starts_at, ends_at] = time.split('-').map((text) => `${text}:00`);
  return { id, day_of_week: 'saturday', starts_at, ends_at, ...more };
};
const ofClinic = { organization_id: 'clinic' };
const of = (member: string) => ({ organization_association_id: member });
/**
 * Stands for a colleague's change: it is written straight to the database, so the open form learns
 * of it only through its live queries.
 */
const arrive = async (write: () => Promise<unknown>) => {
  await write();
  await sync();
};
/**
 * Sorted by text, so the order in which rows were written doesn't matter. The day is left out: a
 * period on a wrong day would look the same here.
 */
const stored = async () => {
  const clinicRows = await clinic.db.selectFrom('organization_work_schedules').selectAll().execute();
  const memberRows = await clinic.db.selectFrom('member_work_schedules').selectAll().execute();
  return [
    ...clinicRows.map(({ starts_at, ends_at }) => `clinic ${starts_at}-${ends_at}`),
    ...memberRows.map((row) => `${row.organization_association_id} ${row.starts_at}-${row.ends_at}`),
  ].sort();
};

it('stores what was changed for two subjects in one go, and nothing else', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await addMember(clinic.db, { id: 'rana' });
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await clinic.insert('member_work_schedules', hoursRow('2', '10:00-12:00', of('rana')));
  await open();
  expect(hasEntries(editor.form)).toBe(false);
  await edit('08:00-16:00');
  await press(() => show('sami'));
  await press(() => editor.form.change(`subjects[${editor.index}].followsClinic`, false));
  await edit('08:00-12:00', '14:00-16:00');
  expect(hasEntries(editor.form)).toBe(true);
  await press(editor.save);
  expect(onSaved).toHaveBeenCalledOnce();
  expect(await stored()).toEqual([
    'clinic 08:00:00-16:00:00',
    'rana 10:00:00-12:00:00',
    'sami 08:00:00-12:00:00',
    'sami 14:00:00-16:00:00',
  ]);
  // One event for each changed subject, in the order of the form. Rana's week is unchanged and
  // gets none; sami's two periods on one day make a split shift.
  expect(clinic.track.mock.calls).toEqual([
    ['schedule:saved', { scope: 'organization', openDays: 1, hasSplitShift: false }],
    ['schedule:saved', { scope: 'member', openDays: 1, hasSplitShift: true }],
  ]);
  // The saved rows now come back as fresh ones. The merge finds the same hours in them and only
  // renews `begunWith`, so the form's own save is neither reported as a colleague's nor left as an
  // edit.
  await sync();
  expect(editor.hours.changedMeanwhile).toEqual([]);
  expect(hasEntries(editor.form)).toBe(false);
});

it('takes over what colleagues store, except for hours that are being edited', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await press(() => show('sami'));
  await press(() => editor.form.change(`subjects[${editor.index}].followsClinic`, false));
  await edit('08:00-12:00');
  // The clinic's week is unedited and is replaced. Sami's is kept without a warning, because the
  // stored week it began with is still the same.
  await arrive(() => clinic.insert('organization_work_schedules', hoursRow('3', '18:00-20:00', ofClinic)));
  expect(held(null)).toEqual(['saturday 09:00-17:00', 'saturday 18:00-20:00']);
  expect(held('sami')).toEqual(['saturday 08:00-12:00']);
  expect(editor.hours.changedMeanwhile).toEqual([]);

  await endStep();
  // Now sami's stored week differs from the one the edit began with, which is what makes it count
  // as changed meanwhile.
  await arrive(() => clinic.insert('member_work_schedules', hoursRow('2', '10:00-11:00', of('sami'))));
  expect(held('sami')).toEqual(['saturday 08:00-12:00']);
  expect(editor.hours.changedMeanwhile).toEqual(['sami']);

  await press(() => editor.hours.takeStored('sami'));
  expect(held('sami')).toEqual(['saturday 10:00-11:00']);
  expect(editor.hours.changedMeanwhile).toEqual([]);
  await endStep();
  // Undo brings back the whole subject, including the `begunWith` of the time before 10:00-11:00
  // was stored. That is why the warning returns along with the hours.
  await press(editor.history.undo);
  expect(held('sami')).toEqual(['saturday 08:00-12:00']);
  expect(editor.hours.changedMeanwhile).toEqual(['sami']);
  await press(editor.save);
  expect(await stored()).toEqual(['clinic 09:00:00-17:00:00', 'clinic 18:00:00-20:00:00', 'sami 08:00:00-12:00:00']);
});

it("takes over that a colleague has removed the clinic's hours, and stores no proposed ones instead", async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await addMember(clinic.db, { id: 'sami' });
  await open();
  await press(() => show('sami'));
  await press(() => editor.form.change(`subjects[${editor.index}].followsClinic`, false));
  await edit('10:00-12:00');
  // The model remembers that the clinic had hours. Otherwise the empty week would be filled with
  // proposed ones, and saving sami's hours would store those too.
  await arrive(() => clinic.db.deleteFrom('organization_work_schedules').execute());
  expect(held(null)).toEqual([]);
  await press(editor.save);
  expect(await stored()).toEqual(['sami 10:00:00-12:00:00']);
});

it('keeps edits and their history with the member while others join and leave', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('member_work_schedules', hoursRow('2', '10:00-12:00', of('sami')));
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await press(() => show('sami'));
  await edit('08:00-12:00');
  await endStep();
  const before = editor.index;
  await arrive(() => addMember(clinic.db, { id: 'ahmad' }));
  // Ahmad is listed ahead of sami, so sami's place moves by one. An edit or undo that kept the old
  // index would now hit ahmad's week.
  expect(editor.index).toBe(before + 1);
  expect([held('ahmad'), held('sami')]).toEqual([[], ['saturday 08:00-12:00']]);
  await edit('07:00-12:00');
  await endStep();
  await arrive(() => clinic.db.deleteFrom('user_organization_associations').where('id', '=', 'ahmad').execute());
  expect(editor.index).toBe(before);
  // Two steps back, from 07:00 over 08:00 to the stored 10:00, although the first edit was made at
  // another index than the second.
  await press(editor.history.undo);
  await press(editor.history.undo);
  expect(held('sami')).toEqual(['saturday 10:00-12:00']);
  expect(held(null)).toEqual(['saturday 09:00-17:00']);
  expect(editor.history).toMatchObject({ canUndo: false, canRedo: true });
  expect(hasEntries(editor.form)).toBe(false);

  await press(() => show(null));
  expect(editor.history).toMatchObject({ canUndo: false, canRedo: false });
});

it("keeps a colleague's week when all edits are undone, and warns again when they are done again", async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await edit('08:00-12:00');
  await endStep();
  const change = (starts_at: string) =>
    clinic.db.updateTable('organization_work_schedules').set({ starts_at }).execute();
  await arrive(() => change('10:00:00'));
  expect([held(null), editor.hours.changedMeanwhile]).toEqual([['saturday 08:00-12:00'], [null]]);
  // The undone week is 09:00-17:00 again, equal to what it began with. The merge therefore takes
  // it for unedited and puts the colleague's 10:00-17:00 in its place.
  await press(editor.history.undo);
  expect([held(null), editor.hours.changedMeanwhile]).toEqual([['saturday 10:00-17:00'], []]);
  expect(hasEntries(editor.form)).toBe(false);

  // A stored week that is taken over must not count as a step of its own, or the edit could no
  // longer be redone.
  await arrive(() => change('11:00:00'));
  await endStep();
  expect(held(null)).toEqual(['saturday 11:00-17:00']);
  expect(editor.history).toMatchObject({ canUndo: false, canRedo: true });
  await press(editor.history.redo);
  expect([held(null), editor.hours.changedMeanwhile]).toEqual([['saturday 08:00-12:00'], [null]]);

  await press(() => editor.hours.takeStored(null));
  await endStep();
  await edit('11:00-16:00');
  await endStep();
  const warnings: unknown[] = [];
  // Back from 11:00-16:00 to the stored 11:00-17:00, then to 08:00-12:00, which began with an
  // older week and so warns; then forward through both again. Only the second stop has a warning.
  for (const step of ['undo', 'undo', 'redo', 'redo'] as const) {
    await press(() => editor.history[step]());
    warnings.push(editor.hours.changedMeanwhile);
  }
  expect([held(null), warnings]).toEqual([['saturday 11:00-16:00'], [[], [null], [], []]]);
});

it('can undo what was saved, and change it back', async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await edit('08:00-12:00');
  await endStep();
  await press(editor.save);
  await sync();
  await press(editor.history.undo);
  // The undone week must count as begun with the saved 08:00-12:00. If it still carried
  // 09:00-17:00 there, the merge would take it for unedited and put the saved hours back at once.
  expect([held(null), editor.hours.changedMeanwhile]).toEqual([['saturday 09:00-17:00'], []]);
  await press(editor.save);
  expect(await stored()).toEqual(['clinic 09:00:00-17:00:00']);
});

it('stores nothing of somebody whose right was taken away, nor hours without a period, and says whose', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await edit('08:00-12:00');
  clinic.refused.add('organization_settings.edit');
  await arrive(() => addMember(clinic.db, { id: 'rana' }));
  await press(editor.save);
  expect(screen.getByRole('alert').textContent).toBe(
    'لا تملك صلاحية تعديل دوام العيادة. تراجع عن هذه التغييرات ثم احفظ.',
  );
  // With the stored hours entered again the clinic is no longer among the changes, so the missing
  // right stops mattering and the next check is reached.
  await edit('09:00-17:00');
  for (const member of ['rana', 'sami']) {
    await press(() => show(member));
    // Neither member has periods of their own, so no longer following the clinic leaves an empty
    // week, which is refused rather than stored.
    await press(() => editor.form.change(`subjects[${editor.index}].followsClinic`, false));
  }
  await press(editor.save);
  expect(screen.getByRole('alert').textContent).toBe(
    'لم تُحدَّد أي فترة دوام لـrana وsami. أضِف فترة واحدة على الأقل، أو اختر «نفس دوام العيادة».',
  );
  expect(onSaved).not.toHaveBeenCalled();
  expect(await stored()).toEqual(['clinic 09:00:00-17:00:00']);
});

it('shows the invalid hours when saving fails, also at the second attempt', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await edit('12:00-09:00');
  // Sami's week has no fault, so each attempt has to lead from it back to the clinic's at index 0.
  // The second round proves that this isn't limited to the first failure.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    await press(() => show('sami'));
    expect(editor.index).toBe(1);
    await press(editor.save);
    expect(editor.index).toBe(0);
  }
  expect(await stored()).toEqual(['clinic 09:00:00-17:00:00']);
  await edit('09:00-12:00');
  await press(editor.save);
  expect(await stored()).toEqual(['clinic 09:00:00-12:00:00']);
});

it('says that nothing was stored, and keeps what was entered', async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  await open();
  await edit('08:00-12:00');
  // The error is caught while saving and becomes the form's message. Events are sent only after
  // the write, so none may have been tracked.
  const failing = vi.spyOn(clinic.db, 'transaction').mockImplementation(() => {
    throw new Error('The disk is full');
  });
  await press(editor.save);
  expect(screen.getByRole('alert').textContent).toBe('تعذّر حفظ جدول العمل. حاول مرة أخرى.');
  expect([await stored(), held(null), clinic.track.mock.calls]).toEqual([
    ['clinic 09:00:00-17:00:00'],
    ['saturday 08:00-12:00'],
    [],
  ]);
  failing.mockRestore();
  await press(editor.save);
  expect(await stored()).toEqual(['clinic 08:00:00-12:00:00']);
});

it('knows no hours, and saves none, before the first download is complete', async () => {
  // Has to be set before the editor opens. An empty list of subjects then means that nothing is
  // known yet, not that the clinic has no hours.
  clinic.currentStatus.isFirstSyncCompleted = false;
  await open();
  expect(editor.model.isLoading).toBe(true);
  expect(editor.hours.subjects).toEqual([]);
  await press(editor.save);
  expect(screen.getByRole('alert').textContent).toContain('لم تُقرأ ساعات الدوام بعد');
  expect(onSaved).not.toHaveBeenCalled();
});

// Without a preset one day of 09:00-17:00 is proposed; with one, each shift on each working day,
// here two on Sunday.
it.each<[string, ClinicPreset | undefined, string[]]>([
  ['a day', undefined, ['clinic 09:00:00-17:00:00']],
  [
    'its days and shifts',
    {
      workingDays: ['sunday'],
      shifts: [
        { start: '08:00', end: '12:00' },
        { start: '16:00', end: '20:00' },
      ],
    },
    ['clinic 08:00:00-12:00:00', 'clinic 16:00:00-20:00:00'],
  ],
])('proposes %s to a clinic without hours, which are stored when they are saved', async (_, preset, rows) => {
  await open(preset);
  // The proposal is what the form begins with, so it is no edit. Saving compares with the stored
  // week, which is empty, and so still writes it.
  expect(hasEntries(editor.form)).toBe(false);
  await press(editor.save);
  expect(await stored()).toEqual(rows);
});

it('undoes a typed time in one step', async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  const user = await open();
  await user.click(screen.getByText('السبت'));
  const start = screen.getByLabelText('من');
  await user.clear(start);
  for (const key of '10:30') {
    await user.keyboard(key);
    // Each pause is as long as the one that ends a step elsewhere, yet the field keeps its focus,
    // so all the keys must stay one step.
    await endStep();
  }
  expect(held(null)).toEqual(['saturday 10:30-17:00']);
  await press(editor.history.undo);
  expect(held(null)).toEqual(['saturday 09:00-17:00']);
  expect(editor.history.canUndo).toBe(false);
});

it('stores nothing while a time is invalid', async () => {
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  const user = await open();
  await user.click(screen.getByText('السبت'));
  const end = screen.getByLabelText('إلى');
  await user.clear(end);
  // The word is no time. The fault must go on blocking the save after a period has been added and
  // the day clicked again.
  await user.type(end, 'مساء');
  await user.click(screen.getByText('إضافة فترة دوام'));
  await user.click(screen.getByText('السبت'));
  await press(editor.save);
  expect(await stored()).toEqual(['clinic 09:00:00-17:00:00']);
  expect(onSaved).not.toHaveBeenCalled();
});

it('keeps the periods of a day that is opened, and those of a week that is left for another', async () => {
  await addMember(clinic.db, { id: 'sami' });
  await clinic.insert('organization_work_schedules', hoursRow('1', '09:00-17:00', ofClinic));
  const user = await open();
  await user.click(screen.getByText('الأحد'));
  await user.click(screen.getByText('العيادة مفتوحة'));
  await user.click(screen.getByText('السبت'));
  await edit('10:00-12:00');
  // Leaving the week takes its fields off the screen. Its edits must survive that, and opening the
  // days again must not reset their periods.
  await press(() => show('sami'));
  await press(() => show(null));
  await user.click(screen.getByText('السبت'));
  await user.click(screen.getByText('الأحد'));
  expect(held(null)).toEqual(['saturday 10:00-12:00', 'sunday 09:00-17:00']);
});
