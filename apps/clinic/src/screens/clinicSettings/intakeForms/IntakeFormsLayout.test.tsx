/*
 * Drives the settings page against the database of a test clinic: each test clicks through the
 * list or the form, then checks the screen or what was stored. `beforeEach` opens a clinic with
 * one template, whose `id` the tests reuse, and `afterEach` closes it together with any question
 * still on screen. `store` bypasses the form, so it also plays the colleague who saves at the same
 * time.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { dismissQuestions } from '#/device/alert/questions';
import { submitTemplate } from '#/records/intakeForms/templates/submitTemplate';
import { openTestClinic } from '#test/openTestClinic';
import { IntakeFormsLayout } from './IntakeFormsLayout';
import { PatientTemplatesPage } from './templatePages';

// Shows a redirect as text with its target, which the last test looks for. The rest of the router
// stays real.
vi.mock('expo-router', async (original) => ({
  ...(await original<object>()),
  Redirect: ({ href }: { href: string }) => `→ ${href}`,
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let id: string;
/**
 * With `editId` it saves over that template, without it a new one is made.
 */
const store = (name: string, editId?: string) => {
  const question = { linkId: 'q-1', text: 'هل لديك حساسية؟', type: 'boolean', required: false, options: [] };
  const values = { name, items: [question] };
  return submitTemplate(clinic.db, { values, editId, type: 'patient', organizationId: 'clinic' });
};
beforeEach(async () => {
  clinic = await openTestClinic();
  ({ id } = await store('استمارة'));
});
afterEach(async () => {
  await clinic.close();
  dismissQuestions();
});

const show = () =>
  clinic.show(
    <IntakeFormsLayout>
      <PatientTemplatesPage />
    </IntakeFormsLayout>,
  );
/**
 * Sorted by name, so that the expected lists don't depend on the order of insertion.
 */
const names = async () => {
  const rows = await clinic.db.selectFrom('form_templates').select('name').orderBy('name').execute();
  return rows.map(({ name }) => name);
};
const versions = () => clinic.db.selectFrom('form_template_versions').selectAll().execute();

it('keeps editing a template as it was opened, even if a colleague saves it meanwhile', async () => {
  const user = await show();
  await user.click(await screen.findByText('استمارة'));
  const form = within(await screen.findByTestId('template-form'));
  form.getByText('هل لديك حساسية؟');
  const name = form.getByTestId<HTMLInputElement>('template-name');
  await user.type(name, ' جديدة');
  // Must be read before the colleague saves: only then is the single version the one that the form
  // was opened from.
  const [opened] = await versions();
  await store('استمارة الزميل', id);
  await clinic.sync();
  // The opened name plus the typed word, not the colleague's name.
  expect(name.value).toBe('استمارة جديدة');
  await user.click(form.getByTestId('save-template'));
  await waitFor(async () => expect(await names()).toEqual(['استمارة جديدة']));
  // The colleague's name lacks this word, so the search finds the version that came from the form.
  const saved = (await versions()).find(({ questionnaire_json }) => questionnaire_json?.includes('جديدة'));
  // So the server can tell what the colleague has changed.
  expect(JSON.parse(saved?.questionnaire_json ?? '').derivedFrom).toEqual([opened?.id]);
});

it('creates only one template on a double press', async () => {
  const user = await show();
  await user.click(await screen.findByTestId('add-template'));
  const form = within(await screen.findByTestId('template-form'));
  const save = form.getByTestId('save-template');
  // The name is still empty here, so the press brings up the message for a required field.
  await user.click(save);
  await form.findByText('هذا الحقل إجباريّ');
  await user.type(form.getByTestId('template-name'), 'بطاقة{Enter}');
  // Still only the template from `beforeEach`: Enter in the name's field saved nothing.
  expect(await names()).toHaveLength(1);
  await user.dblClick(save);
  await waitFor(() => expect(screen.queryByTestId('template-form')).toBeNull());
  expect(await names()).toEqual(['استمارة', 'بطاقة']);
});

it('doesn’t open a template whose questions can’t be read', async () => {
  // A lone brace can't be parsed as JSON, and the far date puts this version after the one from
  // `beforeEach`.
  const broken = {
    id: 'broken',
    form_template_id: id,
    questionnaire_json: '{',
    created_at: '2099-01-01T00:00:00.000Z',
  };
  await clinic.insert('form_template_versions', broken);
  const user = await show();
  await user.click(await screen.findByText('استمارة'));
  await waitFor(() => expect(toasts$.peek()).toMatchObject([{ text: expect.stringContaining('لا يمكن قراءة') }]));
  // Checked after the message has appeared, when a form would have had its chance to open.
  expect(screen.queryByTestId('template-form')).toBeNull();
});

it('archives a template after a confirmation', async () => {
  const user = await show();
  await user.click(await screen.findByTestId(`archive-template-${id}`));
  const question = within(await screen.findByTestId('question-dialog'));
  question.getByText(/"استمارة"/);
  await user.click(question.getByRole('button', { name: 'أرشفة' }));
  // There is one template, so the result differs from a single null as soon as its date is set.
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('form_templates').select('archived_at').execute()).not.toEqual([
      { archived_at: null },
    ]),
  );
  await clinic.sync();
  await screen.findByText('أضف نموذجًا جديدًا للبدء');
});

it('is read-only without permissions to edit', async () => {
  // Reading stays allowed, so the row appears, but without anything to press.
  for (const action of ['add', 'edit', 'delete']) clinic.refused.add(`patient_intake_forms.${action}`);
  await show();
  await screen.findByText('استمارة');
  expect(screen.queryByTestId('add-template')).toBeNull();
  expect(within(screen.getByTestId(`template-${id}`)).queryByRole('button')).toBeNull();
  expect(screen.queryByText('أرشفة')).toBeNull();
});

it('redirects to the tab that the member may read', async () => {
  // Only the patients' templates are refused, which leaves the tab for treatments as the target.
  clinic.refused.add('patient_intake_forms.read');
  await show();
  await screen.findByText('→ /settings/intake-forms/treatment');
});
