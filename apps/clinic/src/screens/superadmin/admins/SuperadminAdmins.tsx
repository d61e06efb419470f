/*
 * Assembles the screen of operators: it works out what the viewer may do, keeps whether the form
 * for a new operator is open, and hands both down. That form brings its own trigger, so the one
 * element moves between the header and, on phones, the body. The action of an empty list opens the
 * same form through `openPromote`.
 */
import { useValue } from '@legendapp/state/react';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { useState } from 'react';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { FabProvider } from '#/components/floating/FabProvider';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { useIsMobile } from '#/components/viewport';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isWorkingOffline$ } from '#/library/session/offline';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AdminsManager } from './AdminsManager';
import { GRANT } from './grant';
import { PromoteAdminFormLayer } from './promote/PromoteAdminFormLayer';

const READ = { on: 'admins', action: 'read' };

/** The operators, and what each of them may do. */
export function SuperadminAdmins() {
  const can = usePlatformCan();
  const canGrant = can(GRANT);
  const [isPromoting, setIsPromoting] = useState(false);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  // On phones the button floats over the list: the header has no room for it.
  const isMobile = useIsMobile();
  // Is `false` for viewers who may not grant: both places then stay empty, and there is no form to
  // open.
  const promote = canGrant && (
    <PromoteAdminFormLayer
      isOpen={isPromoting}
      onOpen={() => setIsPromoting(true)}
      onClose={() => setIsPromoting(false)}
      trigger={(props) => (isMobile ? <FloatingButton {...props} /> : <HeaderButton {...props} />)}
    />
  );
  // `FabProvider` encloses both the floating button and the `FabSlot` in `AdminsManager`. The two
  // conditions on `isMobile` exclude each other, so the form is never mounted twice.
  return (
    <FabProvider>
      <SuperadminScreen
        title="مشرفو المنصّة"
        allowed={can(READ)}
        permission={READ}
        refresh={refresh}
        headerRight={promote && !isMobile ? () => promote : undefined}
      >
        <AdminsManager canGrant={canGrant} openPromote={() => setIsPromoting(true)} refresh={refresh} />
        {isMobile && promote}
      </SuperadminScreen>
    </FabProvider>
  );
}

/**
 * `disabled` follows the spread props, so being offline decides, whatever the trigger passes.
 */
const FloatingButton = (props: TriggerProps) => (
  <BottomSheetFab
    {...props}
    icon={UserPlus}
    label="إضافة مشرف"
    placement="bottom left"
    disabled={useValue(isWorkingOffline$)}
    testID="promote-admin-fab"
  />
);

const HeaderButton = (props: TriggerProps) => (
  <Button size="sm" {...props} testID="promote-admin">
    <ButtonIcon as={UserPlus} />
    <ButtonText>إضافة مشرف منصّة</ButtonText>
    <StepUpButtonIcon permission={GRANT} iconComponent={ButtonIcon} />
  </Button>
);
