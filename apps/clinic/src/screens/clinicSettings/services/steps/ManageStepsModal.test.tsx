/*
 * Drives the steps form by clicks and typing, then reads the step rows that a save leaves in the
 * test clinic's database. Each test gets a clinic of its own, while the `onClose` spy and the
 * feature flag outlive a test and have to be reset. The request for suggestions is mocked, so a
 * test decides when it fails or answers. The second test changes rows only after opening the form,
 * because the form reads its steps once, on opening.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { devFeatureFlags$ } from '#/library/flags/devFeatureFlags';
import type { ServiceRow } from '#/records/services/list/createBuildServicesQuery';
import { openTestClinic } from '#test/openTestClinic';
import { ManageStepsModal } from './ManageStepsModal';

// Vitest hoists this above the imports, so the form's own import of `trpc` gets the fake too. It
// has just this one procedure.
vi.mock('#/library/api/trpc', () => ({ trpc: { ai: { suggestTreatmentSteps: { mutate: vi.fn() } } } }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
// The flag lives outside the clinic, so closing the clinic doesn't reset it, and it would stay on
// for the next test.
afterEach(async () => {
  await clinic.close();
  devFeatureFlags$.enable_ai_suggestions_in_treatment_steps.set(false);
});

const onClose = vi.fn();
const open = async (customization_id: string | null) => {
  onClose.mockClear();
  const service = { customization_id, treatment_type_id: 'crown', display_name: 'تاج', category_name: null };
  const user = await clinic.show(<ManageStepsModal isOpen onClose={onClose} service={service as ServiceRow} />);
  await screen.findByTestId('save-steps');
  // Waits for `onClose`, so that the assertions on the database don't run while the save is still
  // under way.
  const save = async () => {
    await user.click(screen.getByTestId('save-steps'));
    await waitFor(() => expect(onClose).toHaveBeenCalled());
  };
  return { user, save };
};
const readSteps = () => clinic.db.selectFrom('treatment_type_steps').selectAll().orderBy('sort_order').execute();
/**
 * The same id is given to `open('settled')`, which makes these rows the steps of the opened
 * service.
 */
const of = { treatment_type_organization_customizations_id: 'settled' };

it('adds steps to a service that the clinic has not customised yet', async () => {
  const { user, save } = await open(null);
  // Without a customisation the form opens with no steps, so this first save meets the check for
  // an empty list.
  await user.click(screen.getByTestId('save-steps'));
  await screen.findByText('يجب أن يكون لديك على الأقل خطوة واحدة');
  expect(onClose).not.toHaveBeenCalled();

  await user.click(screen.getByTestId('add-step'));
  expect(document.activeElement).toBe(screen.getByTestId('step-name'));
  expect(screen.getByTestId<HTMLInputElement>('step-minutes').value).toBe('30');
  expect(screen.getByTestId('add-step').getAttribute('aria-disabled')).toBe('true');
  // What is typed takes the place of the former number.
  await user.type(screen.getByTestId('step-minutes'), '٩٠');
  // Enter closes the step, and doesn't submit the form.
  await user.type(screen.getByTestId('step-name'), 'تحضير وطبعة{Enter}');
  // The digits ٩٠ are read as 90, which is shown as 90 / 60 = 1 hour and 90 % 60 = 30 minutes.
  await screen.findByText('ساعة و30 دقيقة');

  await user.click(screen.getByTestId('add-step'));
  // The Backspaces clear the default 30. A typed 0 counts as no duration, hence the null expected
  // in the second row.
  await user.type(screen.getByTestId('step-minutes'), '{Backspace}{Backspace}0');
  await user.click(screen.getByTestId('close-step'));
  await screen.findByText('خطوة غير مُسمّاة');
  await save();

  const [settled] = await clinic.db.selectFrom('treatment_type_organization_customizations').selectAll().execute();
  expect(settled).toMatchObject({ treatment_type_id: 'crown', organization_id: 'clinic', archived: 0, name: null });
  const stored = { treatment_type_organization_customizations_id: settled?.id };
  expect(await readSteps()).toMatchObject([
    { ...stored, name: 'تحضير وطبعة', default_duration_minutes: 90, sort_order: 0 },
    { ...stored, name: '', default_duration_minutes: null, sort_order: 1 },
  ]);
  expect(clinic.track).toHaveBeenCalledWith('service:managed_steps', { serviceId: 'crown', stepCount: 2 });
});

it('moves, removes and renames steps, and keeps a colleague’s simultaneous changes', async () => {
  // `updated_at` is a marker: a row that still says 'before' at the end was not touched by the
  // save.
  const before = { ...of, updated_at: 'before' };
  await clinic.insert(
    'treatment_type_steps',
    { ...before, id: 'a', name: 'أ', sort_order: 0, default_duration_minutes: 20 },
    { ...before, id: 'b', name: 'ب', sort_order: 1 },
    { ...before, id: 'c', name: 'ج', sort_order: 2 },
    { ...before, id: 'd', name: 'د', sort_order: 3 },
    { ...before, id: 'e', name: 'هـ', sort_order: 4 },
  );
  const { user, save } = await open('settled');
  // Moving c up gives a, c, b, d, e, and deleting b then leaves a, c, d, e in the form.
  await user.click(screen.getByTestId('handle-c'));
  await user.click(await screen.findByText('نقل لأعلى'));
  await user.keyboard('{Escape}');
  await user.click(screen.getByTestId('delete-step-b'));
  await user.click(screen.getByTestId('edit-step-a'));
  await user.type(screen.getByTestId('step-name'), 'ول');

  // From here on the form is behind the database: it still holds e, and 20 minutes for a.
  await clinic.insert('treatment_type_steps', { ...before, id: 'new', name: 'من زميل', sort_order: 4 });
  await clinic.db.deleteFrom('treatment_type_steps').where('id', '=', 'e').execute();
  await clinic.db
    .updateTable('treatment_type_steps')
    .set({ default_duration_minutes: 50 })
    .where('id', '=', 'a')
    .execute();
  await clinic.sync();
  expect(screen.getByTestId<HTMLInputElement>('step-name').value).toBe('أول');
  await save();
  // Only the name of a was edited here, so the colleague's 50 minutes stay. The deleted e is not
  // brought back, and the added step keeps its place.
  expect(await readSteps()).toMatchObject([
    { id: 'a', name: 'أول', default_duration_minutes: 50, sort_order: 0 },
    { id: 'c', sort_order: 1 },
    { id: 'd', sort_order: 2 },
    { id: 'new', sort_order: 4, updated_at: 'before' },
  ]);
});

it('appends suggested steps, and saves them with the others', async () => {
  await clinic.insert('treatment_type_steps', { ...of, id: 'a', name: 'فحص', sort_order: 0 });
  const { user, save } = await open('settled');
  expect(screen.queryByTestId('suggest-steps')).toBeNull();
  await act(async () => devFeatureFlags$.enable_ai_suggestions_in_treatment_steps.set(true));
  // The text starts with a right-to-left mark, U+200F, which the pattern must include because `^`
  // anchors it to the first character.
  await screen.findByText(/^\u200fOrvitex/);

  const mutate = vi.mocked(trpc.ai.suggestTreatmentSteps.mutate);
  mutate.mockRejectedValueOnce(new TRPCClientError('Failed to fetch'));
  await user.click(screen.getByTestId('suggest-steps'));
  await waitFor(() => expect(screen.getByTestId('suggest-steps').getAttribute('aria-busy')).toBe('false'));
  expect(toasts$.peek()).toMatchObject([{ text: 'يلزم الاتصال بالإنترنت لاقتراح الخطوات.' }]);

  // The promise's executor runs at once and puts `resolve` here, so the request hangs until the
  // test calls `answer`.
  let answer = (_: object) => {};
  mutate.mockReturnValueOnce(
    new Promise<object>((resolve) => {
      answer = resolve;
    }) as never,
  );
  await user.click(screen.getByTestId('suggest-steps'));
  await waitFor(() => expect(screen.getByTestId('suggest-steps').getAttribute('aria-busy')).toBe('true'));
  // A click while busy must not send another request: the two calls counted below are the failed
  // one and the pending one.
  await user.click(screen.getByTestId('suggest-steps'));
  // Added after the request was sent, so this step is missing from `existingSteps` but comes
  // before the suggestion in the form.
  await user.click(screen.getByTestId('add-step'));
  const suggestion = { name: 'تثبيت', description: null, default_duration_minutes: 30, sort_order: 0 };
  await act(async () => answer({ suggestions: [suggestion] }));
  expect(mutate).toHaveBeenCalledTimes(2);
  expect(mutate).toHaveBeenLastCalledWith({
    organizationId: 'clinic',
    treatmentName: 'تاج',
    existingSteps: [{ name: 'فحص', description: null, default_duration_minutes: null }],
    locale: 'ar-SY-u-nu-latn',
  });
  await screen.findByText('تثبيت');
  // Suggestions exist in the form alone until it is saved.
  expect(await readSteps()).toHaveLength(1);
  await save();
  expect((await readSteps()).map(({ name }) => name)).toEqual(['فحص', '', 'تثبيت']);
});
