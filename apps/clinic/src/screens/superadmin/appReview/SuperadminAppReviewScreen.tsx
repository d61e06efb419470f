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
import { AppReviewSetList } from './AppReviewSetList';
import { APP_REVIEW_COPY } from './appReviewTexts';
import { CreateAppReviewSetWizard } from './CreateAppReviewSetWizard';

const READ = { on: 'demo_accounts', action: 'read' } as const;
const CREATE = { on: 'demo_accounts', action: 'create' } as const;
const { title, add } = APP_REVIEW_COPY.list;

/** What the people who judge new versions in the app stores are given to look at. */
export function SuperadminAppReviewScreen() {
  const can = usePlatformCan();
  const canCreate = can(CREATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  const [isOpen, setIsOpen] = useState(false);
  const open = () => setIsOpen(true);
  return (
    <FabProvider>
      <SuperadminScreen
        title={title}
        allowed={can(READ)}
        permission={READ}
        refresh={refresh}
        headerRight={() => (
          <CreateAppReviewSetWizard
            isOpen={isOpen}
            onOpen={open}
            onClose={() => setIsOpen(false)}
            trigger={(trigger) => canCreate && <AddButton {...trigger} />}
          />
        )}
      >
        <AppReviewSetList canCreate={canCreate} openCreate={open} refresh={refresh} />
      </SuperadminScreen>
    </FabProvider>
  );
}

const AddButton = (trigger: TriggerProps) =>
  useIsTouch() ? (
    <BottomSheetFab
      {...trigger}
      size="md"
      icon={Plus}
      label={add}
      placement="bottom left"
      stepUp={CREATE}
      testID="add-app-review-set-fab"
    />
  ) : (
    <Button {...trigger} size="sm" testID="add-app-review-set">
      <ButtonIcon as={Plus} />
      <ButtonText>{add}</ButtonText>
      <StepUpButtonIcon permission={CREATE} iconComponent={ButtonIcon} />
    </Button>
  );
