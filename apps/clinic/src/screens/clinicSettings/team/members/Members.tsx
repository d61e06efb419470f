/*
 * Lists the clinic's members and opens the form that changes the role or the permissions of one of
 * them. `MemberList` loads the data inside the boundary of `Members`, which shows its loading and
 * error states. A row reports which form it wants, and the record in `opened` then decides which
 * layer is mounted below the list. The layers are loaded lazily, at their first opening.
 */
import type { MemberRole } from '@quorvelane/domain/permissions';
import { Suspense, useCallback, useState } from 'react';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { lazyPart } from '#/components/lazyPart';
import { LongList } from '#/components/lists/LongList';
import { useDocumentTitle } from '#/device/documentTitle';
import { useOrganizationPermissionOverrides } from '#/library/permissions/useOrganizationPermissionOverrides';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { getFullName } from '#/utils/getFullName';
import { type Member, type MemberForm, MemberItem } from './MemberItem';
import { useMemberRemains } from './useMemberRemains';

const ChangeRoleFormLayer = lazyPart(() => import('../roles/ChangeRoleFormLayer'));
/**
 * `lazyPart` is given a module with a default export, so the named export is wrapped in one.
 */
const MemberPermissionsFormLayer = lazyPart(async () => ({
  default: (await import('../permissions/MemberPermissionsFormLayer')).MemberPermissionsFormLayer,
}));

/**
 * One shared array for members without overrides. A new `[]` on each render would be a different
 * prop and make the memoized rows draw again.
 */
const NONE: never[] = [];
const LIST = 'team-members';
const keyOf = ({ id }: Member) => id;

/**
 * `opening` counts the openings and `isOpen` tells whether the latest is still open, so closing
 * keeps the rest of the record.
 */
type OpenForm = { form: MemberForm; memberId: string; isOpen: boolean; opening: number };

/** The list of the clinic's members, active and disabled. */
export function Members() {
  useDocumentTitle('الأعضاء');
  return (
    <ThemedSuspenseAndErrorBoundary>
      <MemberList />
    </ThemedSuspenseAndErrorBoundary>
  );
}

function MemberList() {
  const members = useOrganizationMembers();
  const overrides = useOrganizationPermissionOverrides();
  // Once for all rows, which would be slower to draw with all that it asks for.
  const readRemains = useMemberRemains();
  const [opened, setOpened] = useState<OpenForm>();
  // Works from the previous state, so it needs no dependencies and stays the same function. The
  // first opening gets number 1 and the next gets 2, even for the same member and form.
  const openForm = useCallback(
    (form: MemberForm, memberId: string) =>
      setOpened((last) => ({ form, memberId, isOpen: true, opening: (last?.opening ?? 0) + 1 })),
    [],
  );
  // Changes only with its dependencies, so opening or closing a layer doesn't give the list a new
  // renderer. Rows alternate from index 0, which is 'even'.
  const renderItem = useCallback(
    ({ item, index }: { item: Member; index: number }) => (
      <MemberItem
        {...item}
        grants={overrides.get(item.user_id ?? '') ?? NONE}
        variant={index % 2 === 1 ? 'odd' : 'even'}
        onOpenForm={openForm}
        readRemains={readRemains}
      />
    ),
    [overrides, openForm, readRemains],
  );

  // Looked up on each render instead of being stored, so an open layer gets the member's current
  // data. If the member is no longer in the list, the layer disappears.
  const member = members.find(({ id }) => id === opened?.memberId);
  const layer = opened &&
    member && {
      isOpen: opened.isOpen,
      // Keeps the record and changes only `isOpen`, so the layer stays mounted with the same key
      // and can close by itself.
      onClose: () => setOpened({ ...opened, isOpen: false }),
      targetUserId: member.user_id ?? '',
      targetRoles: member.roles as readonly string[] as readonly MemberRole[],
      targetName: getFullName(member),
    };
  return (
    <>
      <LongList placeKey={LIST} listKey={LIST} rows={members} keyOf={keyOf} renderItem={renderItem} />
      {layer && (
        // The key gives each opening a fresh form.
        <Suspense key={opened.opening} fallback={null}>
          {opened.form === 'roles' ? (
            <ChangeRoleFormLayer {...layer} uoaId={member.id} />
          ) : (
            <MemberPermissionsFormLayer {...layer} />
          )}
        </Suspense>
      )}
    </>
  );
}
