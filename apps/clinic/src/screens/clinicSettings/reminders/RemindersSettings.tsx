/*
 * Guards the page of reminder settings by the right to view the clinic's settings and frames its
 * content with a title and banner. People without that right get a page of their own, with an
 * action for requesting access.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import BellRing from 'lucide-react-native/icons/bell-ring';
import Lock from 'lucide-react-native/icons/lock';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { useProtectedNonIdealAction } from '#/components/permissions/useProtectedNonIdealAction';
import { SettingsPage } from '#/components/SettingsPage';
import { RemindersSettingsContent } from './RemindersSettingsContent';

/**
 * Used by the guard and by the request for access, so that people ask for the very right they were
 * refused.
 */
const VIEW: Ability = { on: 'organization_settings', action: 'view' };

/** The settings of appointment reminders, with a preview of the messages and a history of those sent. */
export const RemindersSettings = () => (
  <ProtectedScreen ability={VIEW} fallback={<RemindersAccessDenied />}>
    <RemindersSettingsScreen />
  </ProtectedScreen>
);

/**
 * A component of its own, so that the hooks of the content, with their queries, run only once the
 * guard renders it.
 */
const RemindersSettingsScreen = () => (
  <SettingsPage
    title="تذكيرات المواعيد"
    banner={{ icon: BellRing, text: 'إدارة رسائل التذكير بالمواعيد\nالمُرسلة إلى المرضى' }}
    isNarrow
    className="gap-3 px-4 pb-10"
  >
    <RemindersSettingsContent />
  </SettingsPage>
);

/**
 * Replaces the whole screen, not just its content, and therefore brings its own page and title.
 */
function RemindersAccessDenied() {
  const action = useProtectedNonIdealAction(VIEW, { label: '', testID: 'reminders-request-access' });
  return (
    <SettingsPage title="رسائل التذكير بالمواعيد" className="items-center justify-center px-6">
      <NonIdealState
        icon={stateIcon(Lock)}
        title="الدخول غير مُصرّح لك"
        subtitle="لا تملك الصلاحيات الكافية لعرض هذه الصفحة"
        action={action}
      />
    </SettingsPage>
  );
}
