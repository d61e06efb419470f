/*
 * Takes the account's id from the route and shows its page, with the actions menu in the header.
 * The menu reports the chosen layer, the page keeps it in state, and UserLayers shows it over the
 * content until it is closed. The page loads the account for the menu and the layer, while the
 * content below asks for it with the same hook.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';
import { usePlatformMfaGate } from '../frame/usePlatformMfaGate';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { NoUser } from './NoUser';
import { UserActionsMenu } from './UserActionsMenu';
import { UserDetailContent } from './UserDetailContent';
import { type UserLayer, UserLayers } from './UserLayers';
import { useUserDetail } from './userData';

const permission = { on: 'users', action: 'read' } as const;

/** One account, and what can be done about it. */
export function UserDetail() {
  const { userId } = useLocalSearchParams<{ userId: string }>();
  // The key resets the page's state when another account is opened.
  return <Page key={userId} userId={userId} />;
}

function Page({ userId }: { userId: string | undefined }) {
  const isAllowed = usePlatformCan()(permission);
  const { needsMfa } = usePlatformMfaGate();
  // The second argument is false while the permission is missing or a second factor is still
  // needed. Until there is data, neither the menu nor a layer is rendered.
  const { data: user } = useUserDetail(userId, isAllowed && !needsMfa);
  const [layer, setLayer] = useState<UserLayer>();
  return (
    <SuperadminScreen
      title="تفاصيل المستخدم"
      back={superadminParents.users}
      allowed={isAllowed}
      permission={permission}
      refresh={useSuperadminRefresh()}
      headerRight={user && (() => <UserActionsMenu user={user} onOpenLayer={setLayer} />)}
    >
      {userId ? <UserDetailContent userId={userId} /> : <NoUser />}
      {user && layer && <UserLayers layer={layer} user={user} onClose={() => setLayer(undefined)} />}
    </SuperadminScreen>
  );
}
