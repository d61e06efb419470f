import { AbilityChecker, PermissionChecker } from '@quorvelane/domain/permissions';
import { type ReactNode, useEffect } from 'react';
import { showToast } from '#/components/toast';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { BlockFacesContext } from '#/records/team/BlockDoctorAvatar';
import { appointmentForm$, blockedTimeForm$, externalEventInfo$, taskForm$ } from '../calendar/state/calendarForms';
import { calendarRights$, NO_RIGHTS } from '../calendar/state/calendarRights';
import { DOCTORS } from './madeUpCalendarItems';

const ALL = { add: true, edit: true };
/** Grants the rights to appointments, but none to tasks: the gallery has no database in which to tick them off. */
const checker = new AbilityChecker({
  permission: new PermissionChecker({
    userId: 'rana',
    orgId: 'clinic',
    memberId: 'rana',
    roles: ['admin'],
    resolved: { own_appointments: ALL, non_own_appointments: ALL },
    orgLock: null,
  }),
  connectivity: null,
});

const tell = (text: string) => showToast({ id: 'calendar-opened', text: `يُفتح: ${text}` });

/** Renders its children for a user who may add everything in a calendar. A toast names each form that would open. */
export function CalendarViewer({ children }: { children: ReactNode }) {
  useEffect(() => {
    calendarRights$.assign({ canAddAppointments: true, canAddTasks: true, canAddBlockedTimes: true });
    const stops = [
      appointmentForm$.onChange(() => tell('الموعد')),
      taskForm$.onChange(() => tell('المهمة')),
      blockedTimeForm$.onChange(() => tell('فترة بلا مواعيد')),
      externalEventInfo$.onChange(() => tell('الحدث الخارجي')),
    ];
    return () => {
      calendarRights$.set(NO_RIGHTS);
      for (const stop of stops) stop();
    };
  }, []);
  return (
    <AbilityCheckerProvider value={checker}>
      <BlockFacesContext.Provider value={DOCTORS}>{children}</BlockFacesContext.Provider>
    </AbilityCheckerProvider>
  );
}
