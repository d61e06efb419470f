/*
 * Shows the change history only to members with the right to read `audit_logs`, and a page
 * explaining the refusal to others. The history itself is rendered inside the gate, so its
 * component doesn't run for a member who is refused.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Lock from 'lucide-react-native/icons/lock';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { SettingsPage } from '#/components/SettingsPage';
import { AuditLogsScreenBase, HISTORY_TITLE } from './AuditLogsScreenBase';

const READ: Ability = { on: 'audit_logs', action: 'read' };

/** The change history of the clinic, for members who may read it. */
export const AuditLogsScreen = () => (
  <ProtectedScreen ability={READ} fallback={<AuditLogsAccessDenied />}>
    <AuditLogsScreenBase />
  </ProtectedScreen>
);

/**
 * Keeps the settings page and the history's title around the message, so a refused member still
 * sees which page this is.
 */
export const AuditLogsAccessDenied = () => (
  <SettingsPage title={HISTORY_TITLE} className="items-center justify-center px-6">
    <NonIdealState
      icon={stateIcon(Lock)}
      title="الدخول غير مُصرّح لك"
      subtitle="لا تملك الصلاحيات الكافية لعرض هذه الصفحة"
    />
  </SettingsPage>
);
