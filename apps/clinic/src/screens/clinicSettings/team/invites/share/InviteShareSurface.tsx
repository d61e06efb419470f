/*
 * Chooses what the sheet shows for one invitation: a notice, the sharing flow, a spinner while the
 * code is read, or the reason why there is no code to show. The checks run in a fixed order:
 * answered, expired, still without a first code, then reachable only by email or phone. An
 * invitation with a code expiry, or one whose code was just created here, goes on to `shownCode`,
 * which weighs the fetched code against the one created here. The children report a new code
 * through `onMinted`, and the next render takes it into account.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import type { FocusRef } from '#/components/layers/Modal.types';
import { Spinner } from '#/components/Spinner';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { type InviteRow, isExpiredInvite } from '../inviteRow';
import {
  answeredInviteState,
  type CodeFetchError,
  codeUnavailableReason,
  isAwaitingCodeInvite,
  type MintedCode,
  shownCode,
} from './codeState';
import { InviteShareFlow } from './InviteShareFlow';
import { AnsweredInviteNotice } from './notices/AnsweredInviteNotice';
import { AwaitingCodeShare } from './notices/AwaitingCodeShare';
import { CodeUnavailableNotice } from './notices/CodeUnavailableNotice';
import { ExpiredInviteNotice } from './notices/ExpiredInviteNotice';
import { NeedsContactNotice } from './notices/NeedsContactNotice';
import { useInviteAbility } from './notices/useInviteAbility';

/**
 * Counts the retries after the first request, so one read makes at most three requests.
 */
const MAX_RETRIES = 2;

/** Reads the invitation's code from the server, and caches it no longer than it is shown. */
const useFetchedCode = (invite: InviteRow, organizationId: string, isEnabled: boolean) => {
  const { readCode } = useTRPC().invite;
  const { data, error, isPaused, refetch } = useQuery(
    readCode.queryOptions(
      { organizationId, inviteId: invite.id },
      {
        enabled: isEnabled,
        staleTime: 0,
        gcTime: 0,
        // Retries only unanswered requests: the server would refuse others again.
        retry: (failures, { data }) => !data && failures < MAX_RETRIES,
      },
    ),
  );
  const { code_expires_at } = invite;
  // Runs on mount too, when the query has already started its own request; `cancelRefetch: false`
  // joins that request instead of replacing it.
  useEffect(() => {
    // The synced row shows by its expiry that there is a new code, but doesn't contain it.
    if (isEnabled && code_expires_at) void refetch({ cancelRefetch: false });
  }, [isEnabled, code_expires_at, refetch]);
  // A query that is paused for lack of a connection has no error, so it is counted as 'other'
  // here. Otherwise the spinner would stay for as long as the device is offline.
  const fetchError: CodeFetchError | null =
    error?.data?.code === 'FORBIDDEN' ? 'forbidden' : error || isPaused ? 'other' : null;
  return { fetched: data, fetchError, refetch };
};

type Props = { invite: InviteRow; organizationId: string; initialFocusRef: FocusRef; onDone: () => void };

/** Shares an invitation, or says why that isn't possible. */
export function InviteShareSurface({ invite, organizationId, ...ends }: Props) {
  const { access } = useInviteAbility();
  const [minted, setMinted] = useState<MintedCode>();
  // The expiry is tested, not `code`, because the synced row may tell of a code without containing
  // it.
  const isByCode = Boolean(invite.code_expires_at);
  const { fetched, fetchError, refetch } = useFetchedCode(
    invite,
    organizationId,
    isByCode && invite.status === 'pending',
  );

  // Comes before the expiry check, so an accepted invitation whose time has run out is still
  // reported as accepted.
  const answered = answeredInviteState({ status: invite.status, needsCode: isByCode, fetched });
  if (answered) return <AnsweredInviteNotice {...ends} state={answered} invite={invite} />;
  if (isExpiredInvite(invite)) return <ExpiredInviteNotice {...ends} />;
  // The row can lag behind a code that was just created here and still look as if it had none.
  // Without `!minted`, this step would stay on screen until the row is synced.
  if (!minted && isAwaitingCodeInvite(invite)) {
    return <AwaitingCodeShare {...ends} invite={invite} organizationId={organizationId} onMinted={setMinted} />;
  }
  const flow = { ...ends, organizationId, onMinted: setMinted };
  if (!isByCode && !minted) {
    const isReachable = invite.invited_email || invite.invited_phone;
    return isReachable ? (
      <InviteShareFlow {...flow} invite={invite} />
    ) : (
      <NeedsContactNotice {...ends} invite={invite} organizationId={organizationId} />
    );
  }

  const decision = shownCode({ fetched, minted, fetchError, syncedExpiry: invite.code_expires_at });
  // Null has two meanings: no code is known yet, or one is known but must not be shown. The second
  // case occurs only with a `fetchError`, so it ends in the notice below and not in the spinner.
  const shown = decision.kind === 'show' ? decision.code : null;
  if (shown) {
    return <InviteShareFlow {...flow} invite={{ ...invite, code: shown.code, code_expires_at: shown.codeExpiresAt }} />;
  }
  if (!fetchError) {
    return (
      <View className="h-60 items-center justify-center">
        <Spinner size="large" />
      </View>
    );
  }
  // Any kind other than 'show' means that a code was known before, which lets the notice tell a
  // loss from a first read that failed.
  return (
    <CodeUnavailableNotice
      {...ends}
      reason={codeUnavailableReason({ fetchError, access: access.kind, heldCode: decision.kind !== 'show' })}
      readOnlyState={access.kind === 'read_only' ? access.state : undefined}
      onRetry={() => void refetch()}
    />
  );
}
