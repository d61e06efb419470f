import { ANY_PLATFORM_PERMISSION } from '@quorvelane/domain/platformPermissions';
import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { FabProvider } from '../../../components/floating/FabProvider';
import { BottomSheetFab } from '../../../components/floating/MultipleFab';
import type { TriggerProps } from '../../../components/layers/ResponsiveLayer';
import { useIsTouch } from '../../../components/viewport';
import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { BlockDomainFormLayer } from './BlockDomainFormLayer';
import { GateManager } from './GateManager';

const READ = { on: 'signup_gate', action: 'read' } as const;
const UPDATE = { on: 'signup_gate', action: 'update' } as const;

/** From which mail domains nobody can open an account. */
export function SuperadminSignupGate() {
  const can = usePlatformCan();
  const canUpdate = can(UPDATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  const [isOpen, setIsOpen] = useState(false);
  const open = () => setIsOpen(true);
  return (
    <FabProvider>
      <SuperadminScreen
        title="بوّابة التسجيل"
        allowed={can(ANY_PLATFORM_PERMISSION) && can(READ)}
        permission={READ}
        refresh={refresh}
        headerRight={() => (
          <BlockDomainFormLayer
            isOpen={isOpen}
            onOpen={open}
            onClose={() => setIsOpen(false)}
            trigger={(trigger) => canUpdate && <BlockButton {...trigger} />}
          />
        )}
      >
        <GateManager canUpdate={canUpdate} openBlock={open} refresh={refresh} />
      </SuperadminScreen>
    </FabProvider>
  );
}

const LABEL = 'حظر نطاق';

const BlockButton = (trigger: TriggerProps) =>
  useIsTouch() ? (
    <BottomSheetFab {...trigger} icon={Plus} label={LABEL} placement="bottom left" testID="add-blocked-domain-fab" />
  ) : (
    <Button {...trigger} size="sm" testID="add-blocked-domain">
      <ButtonIcon as={Plus} />
      <ButtonText>{LABEL}</ButtonText>
    </Button>
  );
