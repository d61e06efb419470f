/*
 * Tests both status menus against a test clinic's database, from the click to the stored row.
 * `book` stores one appointment with Rana as its doctor, and `openButton` or `openBlockMenu` then
 * renders a menu around it and opens it. The viewer is 'me', which makes the appointment somebody
 * else's whatever the form says. Expectations read the item texts, the label of the button and the
 * row in the database, so they cover what is offered, what is shown and what is written.
 */
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import { screen, waitFor, within } from '@testing-library/react';
import { Pressable } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { MiniAppHostAvailableProvider } from '#/components/miniApps/miniAppHeader';
import { Text } from '#/components/Text';
import { ViewportProvider } from '#/components/viewport';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { PatientIdProvider } from '#/records/patients/PatientIdProvider';
import { calendarWorkspace$ } from '#/records/treatments/workspace/calendarWorkspace';
import { router } from '#test/expo-router';
import { openTestClinic } from '#test/openTestClinic';
import { appointmentAbilityFor } from '../appointmentAbilities';
import type { AppointmentStatus } from '../appointmentStatus';
import { deleteAppointment } from '../writes/deleteAppointment';
import { submitAppointment } from '../writes/submitAppointment';
import { AppointmentStatusContextMenu } from './AppointmentStatusContextMenu';
import { AppointmentStatusMenuButton } from './AppointmentStatusMenuButton';

/** An hour's visit, so many days from now. */
const inDays = (days: number) => {
  // With `days` at -1 the visit began 24 hours ago and ended 23 hours ago, so it is wholly in the
  // past; with 1 it is wholly ahead.
  const start = Date.now() + days * DAY_MS;
  return { starts_at: new Date(start).toISOString(), ends_at: new Date(start + HOUR_MS).toISOString() };
};

/**
 * Opened anew for each test and closed after it, so rows and refused rights don't carry over.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const onDelete = vi.fn();
type Given = { status?: AppointmentStatus; days?: number; isArchived?: boolean };

/**
 * Status and `canceled_at` are set together, as a cancelled appointment has both.
 */
const book = async ({ status = 'scheduled', days = 1 }: Given) => {
  const canceled_at = status === 'cancelled' ? new Date().toISOString() : null;
  const { appointmentId } = await submitAppointment(clinic.db, {
    appointmentValues: { ...inDays(days), status, canceled_at, assigned_organization_member_id: 'rana' },
  });
  return appointmentId;
};
/**
 * Needs no id, since each test books a single appointment.
 */
const stored = () => clinic.db.selectFrom('patient_appointments').select(['status', 'canceled_at']).executeTakeFirst();

/** In the form, the doctor was changed to the viewer, but the stored appointment is Rana's. */
const openButton = async (given: Given) => {
  const appointmentId = await book(given);
  const { starts_at, ends_at } = inDays(given.days ?? 1);
  // The mock is shared by the whole module, so calls from an earlier test have to be forgotten
  // here.
  onDelete.mockReset();
  const user = await clinic.show(
    <ArchivedPatientScopeView isArchived={given.isArchived}>
      <AppointmentStatusMenuButton
        appointmentId={appointmentId}
        currentStatus={given.status ?? 'scheduled'}
        startsAt={starts_at}
        endsAt={ends_at}
        cancelOrRestoreAbility={appointmentAbilityFor('cancel_or_restore', 'me', 'me')}
        deleteAbility={appointmentAbilityFor('delete', 'me', 'me')}
        onDelete={onDelete}
      />
    </ArchivedPatientScopeView>,
  );
  // Can be called again after a choice has closed the menu; it waits for the new menu, as the old
  // element is of no more use.
  const open = async () => {
    await user.click(screen.getByTestId('appointment-status-menu-trigger'));
    return screen.findByRole('menu');
  };
  return { user, appointmentId, open, menu: await open() };
};
const shown = () => screen.getByTestId('appointment-status-menu-trigger').textContent;
/**
 * Matching the start of the role also finds checkable items, whose role is longer than 'menuitem'.
 */
const texts = (menu: HTMLElement) => [...menu.querySelectorAll('[role^=menuitem]')].map((item) => item.textContent);

// Tomorrow's appointment offers only the status it has. Waiting is listed for yesterday's because
// it is the current status; the block's menu below, for a scheduled visit of yesterday, lacks it.
// Archived patients keep cancelling and deleting, but lose the statuses and restoring.
it.each<[string, Given, string[]]>([
  ['of tomorrow', {}, ['مجدول', 'إلغاء الموعد', 'حذف الموعد']],
  [
    'of yesterday whose patient still counts as waiting',
    { days: -1, status: 'checked_in' },
    ['مجدول', 'في الانتظار', 'منتهٍ', 'لم يحضر', 'إلغاء الموعد', 'حذف الموعد'],
  ],
  ['that is cancelled', { status: 'cancelled' }, ['استعادة الموعد', 'حذف الموعد']],
  ['of an archived patient', { isArchived: true }, ['إلغاء الموعد', 'حذف الموعد']],
  ['of an archived patient that is cancelled', { isArchived: true, status: 'cancelled' }, ['حذف الموعد']],
])('the menu of an appointment %s', async (_, given, items) => {
  const { menu } = await openButton(given);
  expect(texts(menu)).toEqual(items);
});

// Declining the question must leave the row as it was, so the test declines first and confirms on
// the second try.
it('cancels after a question, and restores without one', async () => {
  const { user, menu, open } = await openButton({});
  await user.click(within(menu).getByText('إلغاء الموعد'));
  await screen.findByText('سيتم إلغاء الموعد، ويمكنك استعادته لاحقًا.');
  await user.click(screen.getByRole('button', { name: 'إبقاء الموعد' }));
  expect(await stored()).toMatchObject({ status: 'scheduled' });
  await user.click(within(await open()).getByText('إلغاء الموعد'));
  await user.click(screen.getByRole('button', { name: 'إلغاء الموعد' }));
  await waitFor(async () => expect(await stored()).toMatchObject({ status: 'cancelled', canceled_at: /./ }));
  // `currentStatus` stays 'scheduled' throughout this test, so the item for restoring comes from
  // the status that the button itself remembers.
  await user.click(within(await open()).getByText('استعادة الموعد'));
  await waitFor(async () => expect(await stored()).toEqual({ status: 'scheduled', canceled_at: null }));
  expect(shown()).toBe('مجدول');
});

it('shows what was chosen at once, and takes it back when it could not be stored', async () => {
  const { user, menu, appointmentId } = await openButton({ days: -1 });
  // The row is removed while the menu is open, so the change that follows has nothing to be stored
  // on.
  await deleteAppointment(clinic.db, appointmentId);
  await user.click(within(menu).getByText('منتهٍ'));
  await waitFor(() => expect(shown()).toBe('مجدول'));
  // A failed change must not leave an entry in the history of statuses either.
  expect(await clinic.db.selectFrom('patient_appointment_status_events').selectAll().execute()).toEqual([]);
});

// Each case refuses one right for other people's appointments only. The abilities given to the
// button name 'me' as the doctor, so its items stay enabled and the refusal can come only from the
// check on a press, which finds Rana.
it.each([
  ['delete', 'حذف الموعد'],
  ['cancel_or_restore', 'إلغاء الموعد'],
  ['edit', 'لم يحضر'],
])('needs the right to %s appointments of the stored doctor, whoever is chosen in the form', async (action, item) => {
  clinic.refused.add(`non_own_appointments.${action}`);
  // The visit lies in the past because not having come is not offered for one of tomorrow.
  const { user, menu } = await openButton({ days: -1 });
  await user.click(within(menu).getByText(item));
  await user.click(await screen.findByRole('button', { name: 'حسناً' }));
  expect(onDelete).not.toHaveBeenCalled();
  expect([shown(), await stored()]).toEqual(['مجدول', { status: 'scheduled', canceled_at: null }]);
});

/**
 * Given a patient, the block stands on that patient's page with no host for mini apps, so links go
 * through the router. Without one, it stands as in the calendar, with a host, and links open
 * beside it. The patient and treatment ids are given only to the menu, not to `book`.
 */
const openBlockMenu = async (patientPageOf?: string) => {
  const appointmentId = await book({ days: -1 });
  const user = await clinic.show(
    <PatientIdProvider patientId={patientPageOf ?? ''}>
      <ViewportProvider width={1440} height={900}>
        <MiniAppHostAvailableProvider available={!patientPageOf}>
          <AppointmentStatusContextMenu
            appointmentId={appointmentId}
            currentStatus="scheduled"
            appointment={inDays(-1)}
            treatmentPatientProfileId="somebody"
            treatmentId="crown"
            treatmentAssigneeMemberId="rana"
            changedByMemberId="me"
            cancelOrRestoreAbility={appointmentAbilityFor('cancel_or_restore', 'rana', 'me')}
            trigger={({ onContextMenu, ref }) => (
              <Pressable ref={ref} {...{ onContextMenu }}>
                <Text>تاج زيركون</Text>
              </Pressable>
            )}
          />
        </MiniAppHostAvailableProvider>
      </ViewportProvider>
    </PatientIdProvider>,
  );
  const open = async () => {
    await user.pointer({ keys: '[MouseRight]', target: screen.getByText('تاج زيركون') });
    return screen.findByRole('menu');
  };
  return { user, open, menu: await open() };
};

// The page already shows patient 'somebody' and no treatment, so the link to the patient is left
// out and the one to the treatment remains.
it('links to the treatment, but not to the page on which the block stands', async () => {
  const push = vi.spyOn(router, 'push');
  const { user, menu } = await openBlockMenu('somebody');
  expect(texts(menu)).toEqual(['فتح المعالجة', 'مجدول', 'منتهٍ', 'لم يحضر', 'إلغاء الموعد']);
  await user.click(within(menu).getByText('فتح المعالجة'));
  expect(push).toHaveBeenCalledExactlyOnceWith('/patients/somebody/treatments/crown');
});

it("stores the status that is chosen in a block's menu", async () => {
  const { user, menu } = await openBlockMenu('somebody');
  await user.click(within(menu).getByText('لم يحضر'));
  await waitFor(async () => expect(await stored()).toMatchObject({ status: 'no_show' }));
});

it('opens patient and treatment beside the calendar, which stays where it is', async () => {
  // The router is shared, and a spy from an earlier test may still hold its call, which would
  // spoil the last expectation.
  const push = vi.spyOn(router, 'push').mockClear();
  const { user, open, menu } = await openBlockMenu();
  await user.click(within(menu).getByText('فتح المعالجة'));
  expect(calendarWorkspace$.peek()).toMatchObject({ focusedPatientId: 'somebody', focusedTreatmentId: 'crown' });
  await user.click(within(await open()).getByText('فتح صفحة المريض'));
  // Opening the patient also clears the treatment that was focused just before.
  expect(calendarWorkspace$.peek()).toMatchObject({ focusedPatientId: 'somebody', focusedTreatmentId: null });
  expect(push).not.toHaveBeenCalled();
});
