/*
 * Tests the reminder settings against a test clinic with a real local database: what is stored,
 * what the switch shows, who is counted as having agreed, and what people without rights see. Each
 * test opens its own clinic, changes rows, rights or the mocked server state, and then reads the
 * screen or the stored preferences. The notice for simulated clinics is rendered on its own, with
 * the kind of simulation passed through the organization context.
 */
import { screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ToastHost } from '#/components/ToastHost';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { openTestClinic } from '#test/openTestClinic';
import { RemindersSettings } from './RemindersSettings';
import { SimulatedOrganizationNotice } from './SimulatedOrganizationNotice';

// The preview and the history render nothing here, so their queries and texts can't interfere with
// these tests.
vi.mock('./preview/MessagePreviewCard', () => ({ MessagePreviewCard: () => null }));
vi.mock('./sends/SendHistoryCard', () => ({ SendHistoryCard: () => null }));
/**
 * Calls of `vi.mock` are moved above the imports, so what their factories use has to be hoisted as
 * well. It is an object so that a test can change the answer after the mock was set up.
 */
const server = vi.hoisted(() => ({ reachesPatients: true }));
vi.mock('./sends/useReminderSends', () => ({ useReachesPatients: () => server.reachesPatients }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // A test may have set this to false, and the object outlives it.
  server.reachesPatients = true;
});
afterEach(() => clinic.close());

/**
 * Supplies just three fields of the context, hence the cast. A component under test that starts to
 * read another field will find it undefined.
 */
const clinicOf = (organizationSimulation: string, children: ReactNode) => (
  <OrganizationProvider
    value={
      { organizationId: 'clinic', organizationSimulation, allOrganizations: [] } as unknown as OrganizationContextValue
    }
  >
    {children}
  </OrganizationProvider>
);
const show = () =>
  clinic.show(
    clinicOf(
      'none',
      <>
        <RemindersSettings />
        <ToastHost />
      </>,
    ),
  );
/**
 * Gives undefined until a first change has created the row.
 */
const read = () =>
  clinic.db
    .selectFrom('organization_preferences')
    .select(['reminders_enabled', 'reminders_lead_hours'])
    .executeTakeFirst();

it('lets the time be chosen before reminders are switched on, and says what is so without them', async () => {
  const user = await show();
  await screen.findByText('لا يصل المرضى الآن تذكير بموعد، ولا خبر بتغييره أو إلغائه.');
  await user.click(screen.getByTestId('reminders-lead-48'));
  // Choosing the time writes that field alone: `reminders_enabled` stays null instead of becoming
  // 0 or 1.
  await waitFor(async () => expect(await read()).toEqual({ reminders_enabled: null, reminders_lead_hours: 48 }));
  await user.click(screen.getByTestId('reminders-enabled'));
  // The database holds the boolean as 1, and the 48 hours chosen before are kept.
  await waitFor(async () => expect(await read()).toEqual({ reminders_enabled: 1, reminders_lead_hours: 48 }));
  await clinic.sync();
  await waitFor(() => expect(screen.queryByText(/لا يصل المرضى الآن/)).toBeNull());
});

it('does not look switched on where no message reaches patients', async () => {
  // The clinic has reminders switched on in its preferences, yet the switch must appear off and
  // disabled, because what it shows also depends on whether messages reach patients.
  await clinic.insert('organization_preferences', { id: 'one', organization_id: 'clinic', reminders_enabled: 1 });
  server.reachesPatients = false;
  await show();
  await screen.findByText(/إرسال الرسائل إلى المرضى غير متاح حاليًا/);
  await screen.findByText(/لا يصل المرضى الآن/);
  expect(screen.getByTestId('reminders-enabled')).toMatchObject({ ariaChecked: 'false', ariaDisabled: 'true' });
});

it('says how many patients have agreed to messages', async () => {
  // The times are half a second apart, so the comparison of agreement and opt-out has to respect
  // fractions of a second.
  const [earlier, later] = ['2026-01-01T10:00:00.000Z', '2026-01-01T10:00:00.500Z'];
  const add = (id: string, more = {}) =>
    clinic.insert('patient_profiles', { id, first_name: id, organization_id: 'clinic', ...more });
  // Of these four, the archived patient and the one of another clinic aren't counted at all. The
  // other two count as patients but not as agreed: one was never asked, one opted out after
  // agreeing.
  await add('never asked');
  await add('left again', { agreed_to_reminders_at: earlier, reminders_opted_out_at: later });
  await add('archived', { agreed_to_reminders_at: earlier, archived_at: later });
  await add('elsewhere', { agreed_to_reminders_at: earlier, organization_id: 'other' });
  await show();
  await screen.findByText(/لم يوافق أيّ مريض على تلقّيها بعد/);
  await add('agreed', { agreed_to_reminders_at: earlier });
  // Agreed again after opting out, so this patient counts. That makes two agreed (this one and the
  // one before) of four patients.
  await add('came back', { agreed_to_reminders_at: later, reminders_opted_out_at: earlier });
  await clinic.sync();
  await screen.findByText('المرضى الذين وافقوا على تلقّيها: 2 من 4.');
});

it('says that a change was not stored', async () => {
  const user = await show();
  await screen.findByTestId('reminders-enabled');
  // Makes the write fail as a full or broken disk might, so that the message for a failed save
  // must appear.
  vi.spyOn(clinic.db, 'transaction').mockImplementation(() => {
    throw new Error('disk I/O error');
  });
  await user.click(screen.getByTestId('reminders-enabled'));
  await screen.findByText(/تعذّر حفظ إعدادات التذكيرات/);
});

it('can only be read without the right to edit', async () => {
  clinic.refused.add('organization_settings.edit');
  await show();
  await screen.findByTestId('reminders-refusal');
  // Both the switch and the time are still shown, but neither can be changed.
  for (const id of ['reminders-enabled', 'reminders-lead-48'])
    expect(screen.getByTestId(id)).toHaveProperty('ariaDisabled', 'true');
});

it('can’t be opened without the right to view', async () => {
  clinic.refused.add('organization_settings.view');
  await show();
  await screen.findByText('الدخول غير مُصرّح لك');
  screen.getByTestId('reminders-request-access');
  expect(screen.queryByTestId('reminders-enabled')).toBeNull();
});

// An undefined beginning means that no notice may appear. The kind "training" has no wording of
// its own and so tests the general one.
it.each([
  ['none', undefined],
  ['app_review', undefined],
  ['copy', 'هذه ليست عيادة حقيقية بل نسخة مستنسخة: '],
  ['demo', 'هذه ليست عيادة حقيقية بل عيادة عرض لدى كورفيلان: '],
  ['seed', 'هذه ليست عيادة حقيقية بل بيانات تطوير: '],
  ['training', 'هذه ليست عيادة حقيقية: '],
])('tells who tries a clinic of the kind "%s" why nobody gets a message', async (simulation, beginning) => {
  await clinic.show(clinicOf(simulation, <SimulatedOrganizationNotice />));
  // Without a notice both sides are undefined: the left through `?.`, the right through `&&`.
  expect(screen.queryByTestId('reminders-simulated-organization')?.textContent).toBe(
    beginning && `${beginning}لا تُرسَل منها أي رسالة، ولا حتى رسائل التذكير بالمواعيد.`,
  );
});
