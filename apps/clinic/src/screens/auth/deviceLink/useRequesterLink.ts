/*
 * Runs one device-link attempt at a time for the device that wants to sign in, and mirrors its
 * progress into React state. An effect starts a RequesterLink, whose onChange first reports the
 * change to tracking and then stores the phase for rendering. The effect's cleanup stops that link
 * before the next one starts. The captcha store outlives single attempts and is returned, so that
 * the caller can work with the same one.
 */
import { useCallback, useEffect, useEffectEvent, useState } from 'react';
import { CaptchaTokens } from '#/library/deviceLink/CaptchaTokens';
import { requesterFailureReason } from '#/library/deviceLink/failureReasons';
import type { DeviceLinkQrPayload } from '#/library/deviceLink/qr';
import { RequesterLink, type RequesterPhase } from '#/library/deviceLink/RequesterLink';
import { trpcRequesterApi } from '#/library/deviceLink/requesterApi';
import { createSupabaseRequesterAuth } from '#/library/deviceLink/requesterAuth';
import { env$ } from '#/library/environment/environment';
import { useTracking } from '#/library/tracking/useTracking';

export type RequesterLinkRequest = { kind: 'show_code' } | { kind: 'join_invite'; payload: DeviceLinkQrPayload };

/** Signs this device in by another one. Another `request`, or `restart`, stops the running attempt and begins anew. */
export const useRequesterLink = (request: RequesterLinkRequest | null) => {
  const { trackEvent } = useTracking();
  const [captcha] = useState(() => new CaptchaTokens());
  const [phase, setPhase] = useState<RequesterPhase>({ phase: 'starting' });
  const [restarts, setRestarts] = useState(0);
  // Identifies the attempt by value, so a new request object with the same payload id doesn't
  // interrupt the running one.
  const key = request && (request.kind === 'show_code' ? 'show' : request.payload.id);

  const report = (previous: RequesterPhase['phase'], next: RequesterPhase) => {
    // A link may announce the same phase repeatedly; each is stored, but only a change of phase is
    // tracked.
    if (previous === next.phase) return;
    if (previous === 'starting' && next.phase === 'showing_code') {
      trackEvent('auth:device_link_qr_shown', { surface: 'sign_in' });
    } else if (previous === 'starting' && next.phase !== 'failed' && request?.kind === 'join_invite') {
      trackEvent('auth:device_link_scanned', { side: 'requester' });
    }
    if (next.phase === 'signed_in') trackEvent('auth:signed_in_qr');
    if (next.phase === 'failed') {
      const reason = requesterFailureReason(next.reason, next.message);
      trackEvent('auth:device_link_failed', { side: 'requester', reason });
    }
    if (next.phase === 'code_expired') {
      trackEvent('auth:device_link_failed', { side: 'requester', reason: 'expired' });
    }
  };

  // An effect event reads the current request and report without making them dependencies. A null
  // request starts nothing and leaves the last phase as it was.
  const start = useEffectEvent(() => {
    if (!request) return undefined;
    // Kept per attempt and outside React state, so that onChange can compare phases at once
    // without waiting for a render.
    let previous: RequesterPhase['phase'] = 'starting';
    setPhase({ phase: 'starting' });
    const link = new RequesterLink({
      api: trpcRequesterApi,
      auth: createSupabaseRequesterAuth({
        captchaToken: async () => (env$.captchaEnabled.peek() ? captcha.take() : undefined),
      }),
      onChange: (next) => {
        report(previous, next);
        previous = next.phase;
        setPhase(next);
      },
    });
    void (request.kind === 'show_code' ? link.showCode() : link.joinInvite(request.payload));
    return link.stop;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another request, or another try, is another attempt
  useEffect(() => start(), [key, restarts]);

  const restart = useCallback(() => setRestarts((count) => count + 1), []);
  return { phase, restart, captcha };
};
