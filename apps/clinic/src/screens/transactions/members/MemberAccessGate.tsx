import type { ReactNode } from 'react';
import { useCan } from '#/library/permissions/useCan';
import { useUser } from '#/library/user/userContext';
import { NoAccess } from '../accounts/NoAccess';

type Props = { member: { user_id: string | null }; children: ReactNode };

/** Opens a member's account to those who may read the team or others' money, and to the member. */
export function MemberAccessGate({ member, children }: Props) {
  const { userId } = useUser();
  const readsMembers = useCan({ on: 'team_members', action: 'read' }).ok;
  const readsOthers = useCan({ on: 'non_own_transactions', action: 'read' }).ok;
  const readsOwn = useCan({ on: 'own_transactions', action: 'read' }).ok;
  if (readsMembers || readsOthers || (readsOwn && member.user_id === userId)) return children;
  return <NoAccess />;
}
