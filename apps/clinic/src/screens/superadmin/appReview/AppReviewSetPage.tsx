/*
 * Opens the set named in the address and decides what the screen shows for it. Permissions and the
 * MFA gate come first, because the id reaches the query only once both are settled. From the
 * loaded set follow the title, the header menu and the content; without a set, the refusal code
 * tells a missing set from a request that got no answer.
 */
import { useLocalSearchParams } from 'expo-router';
import Store from 'lucide-react-native/icons/store';
import { View } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { refusalCode } from '#/library/api/refusalCode';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';
import { usePlatformMfaGate } from '../frame/usePlatformMfaGate';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { AppReviewSetContent } from './AppReviewSetContent';
import { AppReviewSetMenu, isRevocable } from './AppReviewSetMenu';
import { useAppReviewSet } from './appReviewData';
import { APP_REVIEW_COPY } from './appReviewTexts';

const VIEW = { on: 'demo_accounts', action: 'read' } as const;
const MANAGE = { on: 'demo_accounts', action: 'create' } as const;
/**
 * The menu's delete entry asks for a step-up on this same permission, so the two have to change
 * together.
 */
const DELETE = { on: 'organizations', action: 'delete' } as const;
const store = stateIcon(Store);
const { notFound, notFoundSubtitle } = APP_REVIEW_COPY.set;

/** One set: its status, clinics and accounts. */
export function AppReviewSetPage() {
  const { setId } = useLocalSearchParams<{ setId: string }>();
  // The key resets the page's state when another set is opened.
  return <Page key={setId} setId={setId} />;
}

function Page({ setId }: { setId: string | undefined }) {
  const can = usePlatformCan();
  const isAllowed = can(VIEW);
  const canManage = can(MANAGE);
  const { needsMfa } = usePlatformMfaGate();
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  // Until the reader is allowed in and needs no further MFA, the query gets undefined instead of
  // the id.
  const query = useAppReviewSet(isAllowed && !needsMfa ? setId : undefined);
  const { data: set } = query;
  // Deleting needs both permissions, to manage demo accounts and to delete organizations, as well
  // as a set in a state that can be revoked.
  const canRevoke = set !== undefined && canManage && can(DELETE) && isRevocable(set);
  // A succeeded set has a menu even for a reader who may not delete it, since its notes can be
  // copied. A failed set has one only if it can be revoked.
  const hasMenu = canRevoke || set?.status === 'succeeded';
  const code = refusalCode(query.error);
  // BAD_REQUEST is the answer to an incomplete id, as in an address that was cut off.
  const isMissing = !setId || code === 'NOT_FOUND' || code === 'BAD_REQUEST';
  // Loaded data comes first, so a set stays on screen if a later request fails. The test for a
  // missing set precedes the general one, so that a refusal with these codes reads as "not found".
  return (
    <SuperadminScreen
      title={set?.label ?? APP_REVIEW_COPY.list.title}
      back={superadminParents.appReview}
      allowed={isAllowed}
      permission={VIEW}
      refresh={refresh}
      headerRight={set && hasMenu ? () => <AppReviewSetMenu set={set} canRevoke={canRevoke} /> : undefined}
    >
      {set ? (
        <AppReviewSetContent set={set} canManage={canManage} refresh={refresh} />
      ) : isMissing ? (
        <View className="flex-1 items-center justify-center p-6">
          <NonIdealState icon={store} title={notFound} subtitle={notFoundSubtitle} />
        </View>
      ) : isUnansweredQuery(query) ? (
        <NoAnswerState query={query} title="تعذّر عرض المجموعة" />
      ) : (
        <LoadingState />
      )}
    </SuperadminScreen>
  );
}
