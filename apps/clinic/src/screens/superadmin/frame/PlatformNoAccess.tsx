/*
 * Shows a locked notice that explains the permission it is given, or a general sentence if it is
 * given none; it checks nothing itself, so the caller decides when access is refused.
 */
import type { Permission } from '@quorvelane/domain/permissions';
import Lock from 'lucide-react-native/icons/lock';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { explainPermission } from './explainPermission';

const lock = stateIcon(Lock);

/** Replaces a page of the console that the operator may not see. */
export const PlatformNoAccess = ({ permission }: { permission?: Permission }) => (
  <View testID="platform-no-access" className="flex-1 items-center justify-center p-6">
    <NonIdealState
      icon={lock}
      title="الدخول غير مُصرّح لك"
      subtitle={permission ? explainPermission(permission) : 'لا تملك الصلاحيات الكافية لعرض هذه الصفحة'}
    />
  </View>
);
