/*
 * Merges two live queries, for pending and for closed invitations, into one list whose closed part
 * grows page by page. Sharing navigates to the invitation's own path, while editing opens a form
 * layer from local state. The last closed rows that were loaded are remembered together with their
 * page limit, so the list doesn't shrink or blink while a longer page is read.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import { router } from 'expo-router';
import MailPlus from 'lucide-react-native/icons/mail-plus';
import { Suspense, useCallback, useMemo, useRef, useState } from 'react';
import { Button, ButtonText } from '#/components/Button';
import { lazyPart } from '#/components/lazyPart';
import { LongList } from '#/components/lists/LongList';
import { NoRows } from '#/components/lists/NoRows';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useDocumentTitle } from '#/device/documentTitle';
import { useLiveQuery } from '#/library/data/liveQueries';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { InvitedMemberItem } from './InvitedMemberItem';
import { readInviteMetadata } from './inviteMetadata';
import {
  CLOSED_INVITES_PAGE_SIZE,
  createBuildClosedInvitesQuery,
  createBuildPendingInvitesQuery,
} from './inviteQueries';
import { type InviteRow, orderInvites } from './inviteRow';

const EditInviteFormLayer = lazyPart(async () => ({
  default: (await import('./edit/EditInviteFormLayer')).EditInviteFormLayer,
}));

const icon = stateIcon(MailPlus);
/** Keeps the list's queries live below the sheet that shares an invitation. */
const SHOWN_BENEATH = { isSeenWhenCovered: true };

const keyOf = ({ id }: InviteRow) => id;
/**
 * The list stays mounted below the pushed route, which is why its queries use `SHOWN_BENEATH`.
 */
const share = (inviteId: string) => router.push(`/settings/team/invites/${inviteId}`);

/** The clinic's invitations, pending ones first, then closed ones. */
export function Invites() {
  const { organizationId } = useNullableOrganization();
  useDocumentTitle('الدعوات');
  // The key remounts the list for another clinic, so that the page limit, the edited invitation
  // and the remembered rows don't carry over.
  return organizationId && <InviteList key={organizationId} organizationId={organizationId} />;
}

function InviteList({ organizationId }: { organizationId: string }) {
  const [closedCount, setClosedCount] = useState(CLOSED_INVITES_PAGE_SIZE);
  // Closing only sets `isOpen` to false and keeps the invitation, so the layer still has its
  // content while it closes. `count` goes up with each opening.
  const [edited, setEdited] = useState<{ invite: InviteRow; isOpen: boolean; count: number }>();
  const pending = useLiveQuery(createBuildPendingInvitesQuery(organizationId), 'team:pending-invites', SHOWN_BENEATH);
  const closed = useLiveQuery(
    createBuildClosedInvitesQuery(organizationId, closedCount),
    'team:closed-invites',
    SHOWN_BENEATH,
  );
  // Keeps showing the loaded invitations while older ones are being read.
  const shownClosed = useRef({ rows: closed.data, count: closedCount });
  // Rows and limit have to change together. After a press on the button `closedCount` is already
  // higher while the old rows are still shown; cutting those at the new limit would reveal the
  // surplus row that only signals that there are more.
  if (closed.data) shownClosed.current = { rows: closed.data, count: closedCount };
  const { rows: closedRows, count } = shownClosed.current;

  // Stays empty until both queries have answered, so closed invitations never appear alone first.
  const rows = useMemo(
    () => (pending.data && closedRows ? orderInvites(pending.data, closedRows.slice(0, count)) : []),
    [pending.data, closedRows, count],
  );
  // The updater form of `setEdited` reads the latest `count`, so this callback needn't depend on
  // `edited` and stays the same between renders.
  const renderItem = useCallback(
    ({ item, index }: { item: InviteRow; index: number }) => (
      <InvitedMemberItem
        {...item}
        invite_code={item.id}
        organization_id={organizationId}
        roles={parseRoles(item.roles)}
        invite_status={item.status}
        metadata={readInviteMetadata(item.metadata)}
        variant={index % 2 === 0 ? 'even' : 'odd'}
        onShare={share}
        onEdit={() => setEdited((last) => ({ invite: item, isOpen: true, count: (last?.count ?? 0) + 1 }))}
      />
    ),
    [organizationId],
  );
  const reload = () => Promise.all([pending.refresh(), closed.refresh()]);
  // Combines both queries for the empty state: loading lasts until neither is loading, and an
  // error of the pending query takes precedence.
  const list = { isLoading: pending.isLoading || closed.isLoading, error: pending.error ?? closed.error, reload };
  // The button for older invitations adds a page to the shown `count`, not to `closedCount`, so
  // pressing it twice during a read asks for the same limit. The edit form gets the live row if it
  // is still listed, and otherwise the copy taken on opening.
  return (
    <>
      {rows.length > 0 ? (
        <LongList
          placeKey="team-invites"
          listKey={organizationId}
          rows={rows}
          keyOf={keyOf}
          renderItem={renderItem}
          footer={
            closedRows && closedRows.length > count ? (
              <Button
                variant="link"
                className="self-center"
                onPress={() => setClosedCount(count + CLOSED_INVITES_PAGE_SIZE)}
                testID="older-invites"
              >
                <ButtonText>عرض الدعوات الأقدم</ButtonText>
              </Button>
            ) : undefined
          }
        />
      ) : (
        <NoRows name="الدعوات" icon={icon} list={list} isFiltered={false} onClearFilters={reload}>
          <NonIdealState icon={icon} title="لا دعوات بعد" subtitle="تظهر هنا الدعوات التي تُرسَل إلى الزملاء." />
        </NoRows>
      )}
      <Suspense>
        {edited && (
          <EditInviteFormLayer
            // The key gives each opening a fresh form.
            key={edited.count}
            invite={rows.find(({ id }) => id === edited.invite.id) ?? edited.invite}
            organizationId={organizationId}
            isOpen={edited.isOpen}
            onClose={() => setEdited({ ...edited, isOpen: false })}
          />
        )}
      </Suspense>
    </>
  );
}
