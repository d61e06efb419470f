import { Suspense, useCallback, useState } from 'react';
import { lazyPart } from '../../../../components/lazyPart';
import { LongList } from '../../../../components/lists/LongList';
import { useDocumentTitle } from '../../../../device/documentTitle';
import { useOrganizationPermissionOverrides } from '../../../../library/permissions/useOrganizationPermissionOverrides';
import { useOrganizationMembers } from '../../../../library/user/useOrganizationMembers';
import { getFullName } from '../../../../utils/getFullName';
import { type Member, MemberItem } from './MemberItem';

const ChangeRoleFormLayer = lazyPart(() => import('../roles/ChangeRoleFormLayer'));

const NONE: never[] = [];
const LIST = 'team-members';
const keyOf = ({ id }: Member) => id;

/** Who works in the clinic, and who did. */
export function Members() {
  useDocumentTitle('الأعضاء');
  const members = useOrganizationMembers();
  const overrides = useOrganizationPermissionOverrides();
  const [form, setForm] = useState<{ memberId: string; opening: number; isOpen: boolean }>();
  const edited = members.find(({ id }) => id === form?.memberId);
  const changeRoles = useCallback(
    (memberId: string) => setForm((last) => ({ memberId, opening: (last?.opening ?? 0) + 1, isOpen: true })),
    [],
  );

  const renderItem = useCallback(
    ({ item, index }: { item: Member; index: number }) => (
      <MemberItem
        {...item}
        grants={overrides.get(item.user_id ?? '') ?? NONE}
        variant={index % 2 === 1 ? 'odd' : 'even'}
        onChangeRoles={changeRoles}
      />
    ),
    [overrides, changeRoles],
  );
  return (
    <>
      <LongList placeKey={LIST} listKey={LIST} rows={members} keyOf={keyOf} renderItem={renderItem} />
      {form && edited && (
        <Suspense fallback={null}>
          <ChangeRoleFormLayer
            key={`${edited.id}:${form.opening}`}
            isOpen={form.isOpen}
            onClose={() => setForm({ ...form, isOpen: false })}
            uoaId={edited.id}
            targetUserId={edited.user_id ?? ''}
            targetRoles={edited.roles}
            targetName={getFullName(edited)}
          />
        </Suspense>
      )}
    </>
  );
}
