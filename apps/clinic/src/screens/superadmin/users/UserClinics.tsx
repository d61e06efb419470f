/*
 * Shows an account's clinics in two sections: those it owns, and its remaining memberships. Both
 * lists come from live queries and are compared by clinic id, so that an owned clinic isn't
 * repeated below. Until both are loaded there is a loading state, and an error replaces the page
 * only if the list it concerns is empty. Rows of owned clinics request a layer through state that
 * is kept here, and ClinicLayers at the end shows it.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { LoadingState } from '#/components/LoadingState';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { type ClinicLayerRequest, ClinicLayers } from '../clinics/ClinicLayers';
import { MembershipRow } from '../clinics/MembershipRow';
import { OwnedClinicRow } from '../clinics/OwnedClinicRow';
import { useOwnedOrganizations } from '../clinics/useOwnedOrganizations';
import { ClinicSectionHeader } from '../frame/ClinicSectionHeader';
import { NoAnswerState } from '../frame/NoAnswerState';
import { useSuperadminDb } from '../frame/SuperadminDbContext';
import { superadminPaths } from '../frame/superadminPaths';
import { CLINICS_IN_SIGHT } from './clinicsInSight';
import { useOrganizationBans, useUserMemberships } from './userData';

/**
 * Counted from 0 within each section, so both sections begin with an 'even' row.
 */
const bandOf = (index: number) => (index % 2 ? 'odd' : 'even');

/** The clinics that a user owns, and their other memberships. */
export function UserClinics({ userId }: { userId: string }) {
  const { organizations, userMemberships } = useSuperadminDb().collections;
  const can = usePlatformCan();
  const router = useRouter();
  const { formatNumber } = useNumberFormat();
  const owned = useOwnedOrganizations(userId);
  const { memberships, isLoading } = useUserMemberships(userId);
  const ownedIds = owned.organizations.map(({ orgId }) => orgId);
  // Called above the early returns, because hooks must run in the same order on every render.
  const { bannedOrgIds } = useOrganizationBans(ownedIds);
  const [layer, setLayer] = useState<ClinicLayerRequest | null>(null);
  // Both lists are needed before either is shown: with the memberships alone, owned clinics would
  // stand among them until the other list arrived.
  if (owned.isLoading || isLoading) return <LoadingState testID="user-clinics-loading" />;
  // A live query is empty if its rows could not be loaded.
  const failure =
    (owned.organizations.length === 0 && organizations.utils.lastError) ||
    (memberships.length === 0 && userMemberships.utils.lastError);
  // The value is the error itself, not just a flag, and is handed on below. An error of a list
  // that has rows is passed over, and those rows stay in view.
  if (failure) {
    // Both collections are fetched again, whichever of them failed.
    const refetch = () => Promise.all([organizations.utils.refetch(), userMemberships.utils.refetch()]);
    // NoAnswerState expects a query, and a collection isn't one, so the parts it is given are put
    // together by hand.
    const query = { error: failure, fetchStatus: 'idle', refetch };
    return <NoAnswerState query={query} title="تعذّر عرض العيادات" />;
  }

  // A clinic with several owners counts as owned by the first. The others have it among their memberships.
  const others = memberships.filter(({ organization_id }) => !ownedIds.includes(organization_id));
  // Without read_all the lists may leave clinics out, so the note is shown even under a filled
  // list. With it, the note appears only if there are no other memberships, and says just that.
  const isNarrowed = !can({ on: 'organizations', action: 'read_all' });
  const note = isNarrowed ? CLINICS_IN_SIGHT : 'لا عضويّات أخرى';
  // For owned clinics A and B and memberships in B and C, the first section has A and B, and the
  // second has C with a count of 1. A gets null as its membershipId, since no membership of the
  // account belongs to it.
  return (
    <>
      {ownedIds.length > 0 && (
        <ClinicSectionHeader title="العيادات التي يملكها" count={formatNumber(ownedIds.length)} />
      )}
      {owned.organizations.map((org, index) => (
        <OwnedClinicRow
          key={org.orgId}
          org={org}
          userId={userId}
          membershipId={memberships.find(({ organization_id }) => organization_id === org.orgId)?.id ?? null}
          isBanned={bannedOrgIds.has(org.orgId)}
          onOpenLayer={setLayer}
          onOpenClinic={(orgId) => router.push(superadminPaths.clinic(orgId))}
          variant={bandOf(index)}
        />
      ))}
      <ClinicSectionHeader title="العضويّات" count={others.length > 0 ? formatNumber(others.length) : undefined} />
      {others.map((membership, index) => (
        <MembershipRow
          key={membership.id}
          membership={membership}
          userId={userId}
          canUpdate={can({ on: 'team_members', action: 'update' })}
          canRemove={can({ on: 'team_members', action: 'delete' })}
          variant={bandOf(index)}
        />
      ))}
      {(isNarrowed || others.length === 0) && (
        <View className="px-4 py-3">
          <Text className="text-start text-typography-500 text-xs">{note}</Text>
        </View>
      )}
      <ClinicLayers layer={layer} onClose={() => setLayer(null)} />
    </>
  );
}
