/*
 * Runs the signed-in side of a link that starts on the other device, whose code was scanned here.
 * The scanned id and secret are first exchanged for a snapshot to review, and the user then
 * approves or rejects the request. Watching starts only after a successful approval and lasts
 * until the other device has finished or the request has ended. Another code or unmounting aborts
 * the current controller, which stops both a late inspection and the watch.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { refusalCode } from '#/library/api/refusalCode';
import { trpc } from '#/library/api/trpc';
import { approverEndStateReason, approverFailureReason } from '#/library/deviceLink/failureReasons';
import type { DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { useTracking } from '#/library/tracking/useTracking';
import type { GenderedText } from '#/library/user/gendered';
import { approverErrorMessage, END_STATES, endStateMessage, watchLoop } from './approval';
import { useConfirmApproval } from './useConfirmApproval';

export type DeviceLinkSnapshot = Awaited<ReturnType<typeof trpc.deviceLink.inspect.mutate>>;

export type ApprovalState =
  | { status: 'loading' }
  | { status: 'review' | 'approving' | 'finishing'; snapshot: DeviceLinkSnapshot }
  | { status: 'done' }
  | { status: 'rejected' }
  | { status: 'error'; message: GenderedText };

/** The state of a scanned sign-in request, on the device that may approve it. */
export const useScannedRequestApproval = ({ id, qrSecret }: DeviceLinkQrPayload) => {
  const { trackEvent } = useTracking();
  const confirm = useConfirmApproval();
  const [state, setState] = useState<ApprovalState>({ status: 'loading' });
  // Shares the effect's controller with follow, which starts from a press and so has no signal of
  // its own. The effect replaces this first controller on mounting.
  const closed = useRef(new AbortController());

  const fail = (error: unknown) => {
    trackEvent('auth:device_link_failed', { side: 'approver', reason: approverFailureReason(refusalCode(error)) });
    setState({ status: 'error', message: approverErrorMessage(error) });
  };

  const inspect = useEffectEvent(async (signal: AbortSignal) => {
    try {
      const snapshot = await trpc.deviceLink.inspect.mutate({ id, qrSecret });
      // The answer for an earlier code must not replace the state of the one scanned after it.
      if (signal.aborted) return;
      setState({ status: 'review', snapshot });
      trackEvent('auth:device_link_scanned', { side: 'approver' });
    } catch (error) {
      if (!signal.aborted) fail(error);
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another code is another request
  useEffect(() => {
    const controller = new AbortController();
    closed.current = controller;
    setState({ status: 'loading' });
    void inspect(controller.signal);
    return () => controller.abort();
  }, [id, qrSecret]);

  const follow = () =>
    watchLoop(
      (sinceVersion, signal) => trpc.deviceLink.watch.query({ id, sinceVersion }, { signal }),
      closed.current.signal,
      ({ state: now, failureReason }) => {
        if (now === 'consumed') setState({ status: 'done' });
        // Unlike in useInvite, no earlier error needs keeping here: this runs only after the
        // approval was accepted.
        if (END_STATES.includes(now)) {
          const reason = approverEndStateReason(now, failureReason);
          trackEvent('auth:device_link_failed', { side: 'approver', reason });
          setState({ status: 'error', message: endStateMessage(failureReason) });
        }
        return now === 'consumed' || END_STATES.includes(now);
      },
    );

  const approve = async () => {
    // Only a request under review can be approved. If the owner does not confirm, the review stays
    // as it is.
    if (state.status !== 'review' || !(await confirm())) return;
    const { snapshot } = state;
    setState({ status: 'approving', snapshot });
    try {
      await trpc.deviceLink.approve.mutate({ id });
      trackEvent('auth:device_link_approved');
      setState({ status: 'finishing', snapshot });
      // Awaited inside the try, so that a failing watch ends in the error state too, instead of an
      // unhandled rejection.
      await follow();
    } catch (error) {
      fail(error);
    }
  };

  const reject = async () => {
    // A failed call is swallowed, so the user leaves the review either way.
    await trpc.deviceLink.reject.mutate({ id }).catch(() => {});
    setState({ status: 'rejected' });
    trackEvent('auth:device_link_declined');
  };

  return { state, approve, reject };
};
