/*
 * Builds a clinic's page from several sources: its directory entry, its organization row, its
 * bans, its operators and its members. The entry and the organization row decide whether there is
 * a page at all, so refusal, failure and loading are settled for them before anything else is
 * drawn. Operators and members are turned into one flat list of items, which may fill in or fail
 * on their own without hiding the page. Pressing a row either leads to another page or sets one of
 * two states, each of which opens a layer over the list.
 */
import type { ClinicOperator } from '@quorvelane/superadmin-db/answers';
import { useRouter } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { LoadingState } from '#/components/LoadingState';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PageList } from '#/components/lists/PageList';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { refusalCode } from '#/library/api/refusalCode';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { ClinicSectionHeader } from '../frame/ClinicSectionHeader';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { useSuperadminDb } from '../frame/SuperadminDbContext';
import { superadminPaths } from '../frame/superadminPaths';
import { useOrganizationBans } from '../users/userData';
import { ClinicFacts } from './ClinicFacts';
import { type ClinicLayerRequest, ClinicLayers } from './ClinicLayers';
import { useClinicDirectoryEntry } from './clinicDirectory';
import { type ClinicItem, clinicItems } from './clinicItems';
import { useClinicMembers } from './clinicMembers';
import { MemberRow } from './MemberRow';
import { NoClinic } from './NoClinic';
import { OwnedClinicRow } from './OwnedClinicRow';
import { AssignOperatorFormLayer } from './operators/AssignOperatorFormLayer';
import { useClinicOperators } from './operators/clinicOperators';
import { OperatorRow } from './operators/OperatorRow';
import { UnassignOperatorFormLayer } from './operators/UnassignOperatorFormLayer';
import { ASSIGN } from './operators/useSaveAssignment';
import { useOrgDetail } from './useOrgDetail';

/**
 * Which operator form is open. Unassigning carries the operator it is about, and assigning picks
 * one in the form.
 */
type OperatorLayer = { kind: 'assign' } | { kind: 'unassign'; operator: ClinicOperator };

/** The refusals for a clinic that the operator may not see, or that doesn't exist. */
const OUT_OF_SIGHT = ['FORBIDDEN', 'NOT_FOUND', 'BAD_REQUEST'];
const FAILED = 'تعذّر عرض العيادة';
const keyOf = ({ key }: ClinicItem) => key;
const isHeading = ({ kind }: ClinicItem) => kind === 'header';

/** The page of a clinic, below its title. */
export function ClinicDetailContent({ orgId }: { orgId: string }) {
  const can = usePlatformCan();
  const router = useRouter();
  const { formatNumber } = useNumberFormat();
  const { organizations } = useSuperadminDb().collections;
  const entry = useClinicDirectoryEntry(orgId);
  const { organization } = useOrgDetail(orgId);
  const { bannedOrgIds } = useOrganizationBans([orgId]);
  const operators = useClinicOperators(orgId, true);
  // Without this permission clinicItems gets null for the members, which it can tell from a list
  // that is still loading or has failed.
  const seesMembers = can({ on: 'team_members', action: 'read' });
  const members = useClinicMembers(orgId, seesMembers);
  const [clinicLayer, setClinicLayer] = useState<ClinicLayerRequest | null>(null);
  const [operatorLayer, setOperatorLayer] = useState<OperatorLayer | null>(null);

  const canAssign = can(ASSIGN);
  // The dependencies are the fields read here and not the whole query results, so another change
  // in a result, such as a refetch that begins, doesn't rebuild the rows.
  const items = useMemo(
    () =>
      clinicItems({
        operators: { data: operators.data?.assigned, isError: operators.isError },
        canAssign,
        members: seesMembers ? { data: members.data?.data, isError: members.isError } : null,
      }),
    [operators.data, operators.isError, canAssign, seesMembers, members.data, members.isError],
  );

  // Checked first: rows that were loaded while the operator could see the clinic are still there.
  if (entry.data === null || OUT_OF_SIGHT.includes(refusalCode(entry.error) ?? '')) return <NoClinic />;
  if (isUnansweredQuery(entry)) return <NoAnswerState query={entry} title={FAILED} />;
  // The entry has arrived but the organization row hasn't, and its collection reports an error.
  // Without this case the page would go on loading. The error is put into the shape that
  // NoAnswerState takes from a query, with a constant fetch status.
  if (entry.data && !organization && organizations.utils.lastError) {
    const query = { error: organizations.utils.lastError, fetchStatus: 'idle', refetch: organizations.utils.refetch };
    return <NoAnswerState query={query} title={FAILED} />;
  }
  // Covers either half still being on its way. Below this line both are present, which the facts
  // and the rows rely on. The hooks all stand above these early returns, because React needs them
  // called in the same order at each render.
  if (!entry.data || !organization) return <LoadingState />;

  const { name, created_at: createdAt } = organization;
  const renderItem = ({ item }: { item: ClinicItem }) => {
    switch (item.kind) {
      case 'header':
        // A count of 0 is treated like a missing one, so the heading then has no number.
        return <ClinicSectionHeader title={item.title} count={item.count ? formatNumber(item.count) : undefined} />;
      case 'note':
        return <Text className="px-4 py-3 text-start text-typography-500 text-xs">{item.text}</Text>;
      case 'clinic':
        // The row is about the clinic itself, so there is no user or membership to pass. Its
        // requests go to clinicLayer, apart from those of the operator forms.
        return (
          <OwnedClinicRow
            org={{ orgId, name, createdAt }}
            userId={null}
            membershipId={null}
            isBanned={bannedOrgIds.has(orgId)}
            onOpenLayer={setClinicLayer}
          />
        );
      case 'operator': {
        const { operator, variant } = item;
        const unassign = () => setOperatorLayer({ kind: 'unassign', operator });
        // The permission to assign covers unassigning too. Without it the row gets no handler, and
        // clinicItems is told the same through canAssign.
        return <OperatorRow operator={operator} onUnassign={canAssign ? unassign : undefined} variant={variant} />;
      }
      case 'assign':
        return (
          <ListDetailItem
            variant={item.variant}
            media={<Icon as={Plus} className="size-5 text-primary-700" />}
            wrapMainWithText={false}
            main={<Text className="font-medium text-primary-700">تكليف مشرف</Text>}
            onPress={() => setOperatorLayer({ kind: 'assign' })}
            testID="clinic-assign-operator"
          />
        );
      case 'member': {
        // Seeing the members and reading accounts are separate permissions. Somebody with only the
        // first gets the row without a way to open it.
        const open = () => router.push(superadminPaths.user(item.member.userId));
        const mayOpen = can({ on: 'users', action: 'read' });
        return <MemberRow member={item.member} onOpen={mayOpen ? open : undefined} variant={item.variant} />;
      }
    }
  };
  // The props that both operator forms share. isOpen can be constant because closing clears
  // operatorLayer, which unmounts the form. ClinicLayers works otherwise: it stays mounted and is
  // given null.
  const layer = { orgId, orgName: name, isOpen: true, onClose: () => setOperatorLayer(null) };
  return (
    <View className="flex-1">
      <PageList
        placeKey="superadmin-clinic"
        listKey={orgId}
        rows={items}
        keyOf={keyOf}
        isHeading={isHeading}
        renderItem={renderItem}
        getItemType={({ kind }) => kind}
        estimatedItemSize={56}
        ListHeaderComponent={<ClinicFacts clinic={entry.data} createdAt={createdAt} />}
      />
      <ClinicLayers layer={clinicLayer} onClose={() => setClinicLayer(null)} />
      {operatorLayer?.kind === 'assign' && (
        <AssignOperatorFormLayer {...layer} available={operators.data?.available ?? []} />
      )}
      {operatorLayer?.kind === 'unassign' && <UnassignOperatorFormLayer {...layer} operator={operatorLayer.operator} />}
    </View>
  );
}
