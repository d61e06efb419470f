/*
 * Tests the action that begins a form together with the list that it stands in, on a test clinic
 * that is opened and filled before each test. The list and a small output of the shown id share
 * one address, so a test can press an entry, read the id there and compare it with the stored
 * rows. An archived patient and a refused right then show when the action disappears and when it
 * is only disabled.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { openTestClinic } from '#test/openTestClinic';
import { createEmptyQuestionnaire } from '../questionnaire/questionnaire';
import { FilledFormsList } from './FilledFormsList';
import { FillNewFormAction } from './FillNewFormAction';
import { useShownFormId } from './useShownFormId';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const template = { organization_id: 'clinic', type: 'patient' };
  // Only 'health' can be offered here: 'implant' is not of the default type 'patient', and
  // 'unwritten' gets no version below.
  await clinic.insert(
    'form_templates',
    { ...template, id: 'health', name: 'صحة' },
    { ...template, id: 'implant', name: 'زرع', type: 'treatment' },
    { ...template, id: 'unwritten', name: 'فارغ' },
  );
  const questionnaire_json = JSON.stringify(createEmptyQuestionnaire('صحة'));
  for (const id of ['health', 'implant'])
    await clinic.insert('form_template_versions', { id: `${id} 1`, form_template_id: id, questionnaire_json });
});
afterEach(() => clinic.close());

const place = { patientId: 'rana', organizationId: 'clinic' };
/**
 * Its text is '' until an id stands in the address. An output has the role 'status', by which the
 * tests find it.
 */
const Shown = () => <output>{useShownFormId()[0]}</output>;
const open = (isArchived = false) =>
  clinic.show(
    <EmbeddedAddress>
      <ArchivedPatientScopeView isArchived={isArchived}>
        <FilledFormsList {...place} action={<FillNewFormAction {...place} />} />
      </ArchivedPatientScopeView>
      <Shown />
    </EmbeddedAddress>,
  );
const forms = () => clinic.db.selectFrom('filled_forms').select('id').execute();

it('creates only one form, and opens it, when its entry is pressed twice', async () => {
  const user = await open();
  expect(screen.queryByRole('heading')).toBeNull();
  await user.click(await screen.findByRole('button', { name: 'تعبئة نموذج' }));
  const entry = await screen.findByRole('menuitem', { name: 'صحة' });
  expect(screen.getAllByRole('menuitem')).toEqual([entry]);
  // Nothing is awaited between the presses, so the second one comes while the first insertion is
  // still pending.
  act(() => {
    entry.click();
    entry.click();
  });
  // Before the insertion this compares '' with undefined, which fails, so the wait cannot end too
  // early.
  await waitFor(async () => expect(screen.getByRole('status').textContent).toBe((await forms())[0]?.id));
  expect(await forms()).toHaveLength(1);
  await clinic.sync();
  expect(screen.getByTestId(/^filled-form-/).textContent).toMatch(/^صحةقيد التعبئة · /);
});

it('only lists the forms of an archived patient', async () => {
  const version = { form_template_version_id: 'health 1', status: 'completed' };
  await clinic.insert('filled_forms', { id: 'old', organization_id: 'clinic', patient_profile_id: 'rana', ...version });
  const user = await open(true);
  await user.click(await screen.findByRole('button', { name: /^صحة/ }));
  expect(screen.getByRole('status').textContent).toBe('old');
  expect(screen.queryByTestId('fill-new-form')).toBeNull();
});

it('needs the right to edit patients', async () => {
  clinic.refused.add('patients.edit');
  await open();
  // The button stays in view without the right, whereas for an archived patient it is not drawn.
  expect(await screen.findByRole('button', { name: 'تعبئة نموذج' })).toHaveProperty('disabled', true);
});
