/*
 * Runs the signed-in side of a link that starts here: it creates an invitation, shows it as a QR
 * code and watches it until it is consumed or ends. Each snapshot from the watch goes through
 * follow, which moves the panel on to review, done or error. The watch keeps running while approve
 * is under way, so both write the same state and neither may assume that it is the last. A new
 * attempt or unmounting aborts the watch and withdraws an invitation that is still open.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { refusalCode } from '#/library/api/refusalCode';
import { trpc } from '#/library/api/trpc';
import { approverEndStateReason, approverFailureReason } from '#/library/deviceLink/failureReasons';
import { encodeDeviceLinkQr } from '#/library/deviceLink/qr';
import { useTracking } from '#/library/tracking/useTracking';
import type { GenderedText } from '#/library/user/gendered';
import { approverErrorMessage, END_STATES, endStateMessage, shouldWithdrawInvite, watchLoop } from './approval';
import { useConfirmApproval } from './useConfirmApproval';

type Invited = Awaited<ReturnType<typeof trpc.deviceLink.watch.query>>;

export type InviteState =
  | { status: 'loading' }
  | { status: 'showing'; qrValue: string }
  | { status: 'review' | 'approving' | 'finishing'; snapshot: Invited }
  | { status: 'done' }
  | { status: 'error'; message: GenderedText };

/** Invites a phone, which shows a number: that is to be picked here before the phone is signed in. */
export const useInvite = (attempt: number) => {
  const { trackEvent } = useTracking();
  const confirm = useConfirmApproval();
  const [state, setState] = useState<InviteState>({ status: 'loading' });
  // A ref, so that the cleanup reads the latest server state without waiting for a render.
  const invite = useRef<{ id: string; state: string }>(undefined);

  const fail = (error: unknown) => {
    trackEvent('auth:device_link_failed', { side: 'approver', reason: approverFailureReason(refusalCode(error)) });
    setState({ status: 'error', message: approverErrorMessage(error) });
  };

  // Returns true once the invitation is consumed or in an end state, after which there is nothing
  // left to watch.
  const follow = (snapshot: Invited) => {
    const { state: now, failureReason } = snapshot;
    if (invite.current) invite.current.state = now;
    if (now === 'scanned') {
      setState({ status: 'review', snapshot });
      trackEvent('auth:device_link_scanned', { side: 'approver' });
    }
    if (now === 'consumed') setState({ status: 'done' });
    if (END_STATES.includes(now)) {
      // A refused call has set a more precise message already.
      setState((last) => {
        if (last.status === 'error') return last;
        const reason = approverEndStateReason(now, failureReason);
        trackEvent('auth:device_link_failed', { side: 'approver', reason });
        return { status: 'error', message: endStateMessage(failureReason) };
      });
    }
    return now === 'consumed' || END_STATES.includes(now);
  };

  const start = useEffectEvent(async (signal: AbortSignal) => {
    try {
      const { id, qrSecret } = await trpc.deviceLink.createInvite.mutate();
      invite.current = { id, state: 'pending' };
      // If the panel closed during createInvite, its cleanup found no id to withdraw. The id is
      // known only now, so the withdrawal happens here.
      if (signal.aborted) return withdraw();
      trackEvent('auth:device_link_qr_shown', { surface: 'settings' });
      setState({ status: 'showing', qrValue: encodeDeviceLinkQr({ kind: 'signed_in_device', id, qrSecret }) });
      await watchLoop(
        (sinceVersion, ended) => trpc.deviceLink.watch.query({ id, sinceVersion }, { signal: ended }),
        signal,
        follow,
      );
    } catch (error) {
      // Ending the watch on purpose may reject the pending query, which is no failure to show or
      // track.
      if (!signal.aborted) fail(error);
    }
  });
  const withdraw = useEffectEvent(() => {
    const { current } = invite;
    if (!current || !shouldWithdrawInvite(current.state)) return;
    trpc.deviceLink.reject.mutate({ id: current.id }).catch(() => {});
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt is an invitation of its own
  useEffect(() => {
    const controller = new AbortController();
    // Forgets the previous attempt, so that a cleanup before the new id arrives does not reject
    // the old invitation again.
    invite.current = undefined;
    setState({ status: 'loading' });
    void start(controller.signal);
    return () => {
      controller.abort();
      withdraw();
    };
  }, [attempt]);

  const approve = async (matchCode: string) => {
    const { current } = invite;
    // An unconfirmed approval leaves the panel in review, where the number can be picked again.
    if (state.status !== 'review' || !current || !(await confirm())) return;
    const { snapshot } = state;
    setState({ status: 'approving', snapshot });
    try {
      await trpc.deviceLink.approve.mutate({ id: current.id, matchCode });
      trackEvent('auth:device_link_approved');
      // The watch may have reported 'consumed' before this call returned. Then the state is 'done'
      // already, and setting 'finishing' would leave the panel waiting for a change that has
      // already come.
      setState((last) => (last.status === 'approving' ? { status: 'finishing', snapshot } : last));
    } catch (error) {
      fail(error);
    }
  };

  return { state, approve };
};
