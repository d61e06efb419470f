/*
 * Takes the invitation's id from the route, follows its row in the local database and opens the
 * sharing sheet for it. Without an id, it redirects to the list.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Href, Redirect, useLocalSearchParams } from 'expo-router';
import type { Kysely } from 'kysely';
import { useMemo, useRef } from 'react';
import { useModalAsExpoRoute } from '#/components/layers/useModalAsExpoRoute';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { AwaitedInvite } from './AwaitedInvite';
import { ShareInviteDialog } from './ShareInviteDialog';

/**
 * While there is no organization, the comparison with null matches no row in SQL, so the query is
 * harmless to run.
 */
const createBuildInviteQuery = (organizationId: string | null, inviteId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('user_organization_invites')
    .selectAll()
    .where('id', '=', inviteId)
    .where('organization_id', '=', organizationId)
    .limit(1);

/** The page that shares one invitation, in a sheet above the list. */
export function ShareInvitePage() {
  const { inviteId } = useLocalSearchParams<{ inviteId?: string }>();
  // The key remounts everything below when the id changes. Otherwise a code created for one
  // invitation would stay in the surface's state and could be shown for the next.
  return inviteId ? (
    <ShareInvite key={inviteId} inviteId={inviteId} />
  ) : (
    <Redirect href={'/settings/team/invites' as Href} />
  );
}

function ShareInvite({ inviteId }: { inviteId: string }) {
  const { organizationId } = useNullableOrganization();
  // Keeps the same builder between renders, so the live query gets a new one only when an id
  // changes.
  const build = useMemo(() => createBuildInviteQuery(organizationId, inviteId), [organizationId, inviteId]);
  const { data } = useLiveQuery(build, 'team:invite');
  const layer = useModalAsExpoRoute();
  const finalFocusRef = useRef(null);
  if (!organizationId) return null;
  // Before the first result, `data` is undefined, so there is neither an invitation nor `awaited`
  // and the dialog renders nothing. An empty result brings up `AwaitedInvite`.
  return (
    <ShareInviteDialog
      {...layer}
      invite={data?.[0]}
      organizationId={organizationId}
      finalFocusRef={finalFocusRef}
      awaited={data && <AwaitedInvite inviteId={inviteId} organizationId={organizationId} onClose={layer.onClose} />}
    />
  );
}
