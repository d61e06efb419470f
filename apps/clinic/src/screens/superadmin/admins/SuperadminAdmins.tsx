import { useValue } from '@legendapp/state/react';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '../../../components/Button';
import { FabProvider } from '../../../components/floating/FabProvider';
import { BottomSheetFab } from '../../../components/floating/MultipleFab';
import type { TriggerProps } from '../../../components/layers/ResponsiveLayer';
import { StepUpButtonIcon } from '../../../components/permissions/StepUpIcons';
import { useIsMobile } from '../../../components/viewport';
import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { isWorkingOffline$ } from '../../../library/session/offline';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AdminsManager } from './AdminsManager';
import { GRANT } from './grant';
import { PromoteAdminFormLayer } from './promote/PromoteAdminFormLayer';

const READ = { on: 'admins', action: 'read' };

/** Who runs the service, and what each of them may do. */
export function SuperadminAdmins() {
  const can = usePlatformCan();
  const canGrant = can(GRANT);
  const [isPromoting, setIsPromoting] = useState(false);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  const promote = () => (
    <PromoteAdminFormLayer
      isOpen={isPromoting}
      onOpen={() => setIsPromoting(true)}
      onClose={() => setIsPromoting(false)}
      trigger={(props) => <PromoteButton {...props} />}
    />
  );
  return (
    <FabProvider>
      <SuperadminScreen
        title="مشرفو المنصّة"
        allowed={can(READ)}
        permission={READ}
        refresh={refresh}
        headerRight={canGrant ? promote : undefined}
      >
        <AdminsManager canGrant={canGrant} openPromote={() => setIsPromoting(true)} refresh={refresh} />
      </SuperadminScreen>
    </FabProvider>
  );
}

/** Floats over the list on phones: the header has no room for it. */
function PromoteButton(props: TriggerProps) {
  const isMobile = useIsMobile();
  const isOffline = useValue(isWorkingOffline$);
  return isMobile ? (
    <BottomSheetFab
      {...props}
      icon={UserPlus}
      label="إضافة مشرف"
      placement="bottom left"
      disabled={isOffline}
      testID="promote-admin-fab"
    />
  ) : (
    <Button size="sm" {...props} testID="promote-admin">
      <ButtonIcon as={UserPlus} />
      <ButtonText>إضافة مشرف منصّة</ButtonText>
      <StepUpButtonIcon permission={GRANT} iconComponent={ButtonIcon} />
    </Button>
  );
}
