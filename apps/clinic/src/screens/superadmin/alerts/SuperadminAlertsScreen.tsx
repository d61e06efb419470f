import { ANY_PLATFORM_PERMISSION } from '@quorvelane/domain/platformPermissions';
import Plus from 'lucide-react-native/icons/plus';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { FabProvider } from '../../../components/floating/FabProvider';
import { BottomSheetFab } from '../../../components/floating/MultipleFab';
import type { TriggerProps } from '../../../components/layers/ResponsiveLayer';
import { StepUpButtonIcon } from '../../../components/permissions/StepUpIcons';
import { useIsTouch } from '../../../components/viewport';
import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { CreateAlertWizard } from './CreateAlertWizard';
import { SystemAlertsManager } from './SystemAlertsManager';

const READ = { on: 'system_alerts', action: 'read' } as const;
const CREATE = { on: 'system_alerts', action: 'create' } as const;

/** Short notices from those who run the service to everybody who uses it. */
export function SuperadminAlertsScreen() {
  const can = usePlatformCan();
  const canCreate = can(CREATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  const [isOpen, setIsOpen] = useState(false);
  const open = () => setIsOpen(true);
  return (
    <FabProvider>
      <SuperadminScreen
        title="تنبيهات النظام"
        allowed={can(ANY_PLATFORM_PERMISSION) && can(READ)}
        permission={READ}
        refresh={refresh}
        headerRight={() => (
          <CreateAlertWizard
            isOpen={isOpen}
            onOpen={open}
            onClose={() => setIsOpen(false)}
            trigger={(trigger) => canCreate && <AddButton {...trigger} />}
          />
        )}
      >
        <SystemAlertsManager canCreate={canCreate} openCreate={open} refresh={refresh} />
      </SuperadminScreen>
    </FabProvider>
  );
}

const LABEL = 'إضافة تنبيه';

const AddButton = (trigger: TriggerProps) =>
  useIsTouch() ? (
    <BottomSheetFab
      {...trigger}
      icon={Plus}
      label={LABEL}
      placement="bottom left"
      stepUp={CREATE}
      testID="add-system-alert-fab"
    />
  ) : (
    <Button {...trigger} size="sm" testID="add-system-alert">
      <ButtonIcon as={Plus} />
      <ButtonText>{LABEL}</ButtonText>
      <StepUpButtonIcon permission={CREATE} iconComponent={ButtonIcon} />
    </Button>
  );
