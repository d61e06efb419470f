/*
 * Lists the clinic's members as links to their money accounts, each drawn by
 * OrganizationMemberItem. What is listed depends on two separate permissions: `isWholeTeam` from
 * the parent and the member's own right to read their transactions.
 */
import { ShortList } from '#/components/lists/ShortList';
import { SectionHeader } from '#/components/SectionHeader';
import { useCan } from '#/library/permissions/useCan';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { useUser } from '#/library/user/userContext';
import { OrganizationMemberItem } from './OrganizationMemberItem';

/** Links to the accounts of the team, or to the member's own. */
export function MembersSection({ isWholeTeam }: { isWholeTeam: boolean }) {
  const { userId } = useUser();
  const readsOwn = useCan({ on: 'own_transactions', action: 'read' }).ok;
  // The member's own row hangs on `readsOwn` alone: even with `isWholeTeam` it is left out when
  // that right is missing.
  const members = useOrganizationMembers().filter(({ user_id }) => (user_id === userId ? readsOwn : isWholeTeam));
  // Former members go last; within both groups the order of the hook is kept.
  const inOrder = [
    ...members.filter(({ disabled_at }) => !disabled_at),
    ...members.filter(({ disabled_at }) => disabled_at),
  ];
  if (members.length === 0) return null;
  return (
    <>
      <SectionHeader title={isWholeTeam ? 'أعضاء الفريق' : 'حسابك'} />
      <ShortList>
        {inOrder.map(({ id, user_id, first_name, last_name, disabled_at }) => (
          <OrganizationMemberItem
            key={id}
            id={id}
            user_id={user_id}
            first_name={first_name}
            last_name={last_name}
            isFormer={disabled_at !== null}
          />
        ))}
      </ShortList>
    </>
  );
}
