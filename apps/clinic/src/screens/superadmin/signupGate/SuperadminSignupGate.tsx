/*
 * Puts the gate's management into a screen frame that requires both some platform permission and
 * the right to read the gate. The frame's form slot holds the layer for blocking a domain, and its
 * opener is handed on to GateManager, which can thus start the same form. One refresh object
 * serves the frame and the manager.
 */
import { ANY_PLATFORM_PERMISSION } from '@quorvelane/domain/platformPermissions';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { AddingScreen } from '../frame/AddingScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { BlockDomainFormLayer } from './BlockDomainFormLayer';
import { GateManager } from './GateManager';

const READ = { on: 'signup_gate', action: 'read' } as const;
const UPDATE = { on: 'signup_gate', action: 'update' } as const;

/** The e-mail domains from which nobody can open an account. */
export function SuperadminSignupGate() {
  const can = usePlatformCan();
  // Computed once for two uses: without it, adding becomes false in the frame, and GateManager is
  // told to offer no changes.
  const canUpdate = can(UPDATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <AddingScreen
      title="بوّابة التسجيل"
      allowed={can(ANY_PLATFORM_PERMISSION) && can(READ)}
      permission={READ}
      refresh={refresh}
      adding={canUpdate && { label: 'حظر نطاق', testID: 'add-blocked-domain' }}
      form={(layer) => <BlockDomainFormLayer {...layer} />}
    >
      {(openBlock) => <GateManager canUpdate={canUpdate} openBlock={openBlock} refresh={refresh} />}
    </AddingScreen>
  );
}
