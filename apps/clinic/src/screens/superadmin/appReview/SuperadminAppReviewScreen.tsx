/*
 * Puts the list of review sets into the shared frame for screens that can add something. Reading
 * and creating are separate permissions, and one refresh object serves both the frame and the
 * list.
 */
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { AddingScreen } from '../frame/AddingScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AppReviewSetList } from './AppReviewSetList';
import { APP_REVIEW_COPY } from './appReviewTexts';
import { CreateAppReviewSetWizard } from './CreateAppReviewSetWizard';

const READ = { on: 'demo_accounts', action: 'read' } as const;
const CREATE = { on: 'demo_accounts', action: 'create' } as const;
const { title, add } = APP_REVIEW_COPY.list;

/** The made-up clinics and accounts with which the app stores' reviewers try new versions. */
export function SuperadminAppReviewScreen() {
  const can = usePlatformCan();
  // Used twice: without it the frame gets false in place of an add button, and the list is told
  // that it can't offer one either.
  const canCreate = can(CREATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <AddingScreen
      title={title}
      allowed={can(READ)}
      permission={READ}
      refresh={refresh}
      adding={canCreate && { label: add, stepUp: CREATE, testID: 'add-app-review-set' }}
      form={(layer) => <CreateAppReviewSetWizard {...layer} />}
    >
      {(openCreate) => <AppReviewSetList canCreate={canCreate} openCreate={openCreate} refresh={refresh} />}
    </AddingScreen>
  );
}
