import { createDeviceLinkClaim, type DeviceLinkClaim } from './claim';
import { type DeviceLinkQrPayload, encodeDeviceLinkQr } from './qr';
import type { LinkClaim, LinkRequestCode, LinkRequestSnapshot, RequesterApi } from './requesterApi';
import type { LinkCredential, RequesterAuth } from './requesterAuth';
import { sleep } from './sleep';

type FailureReason = 'expired' | 'rejected' | 'cancelled' | 'rate_limited' | 'capture_failed' | 'error';

export type RequesterPhase =
  | { phase: 'starting' }
  | { phase: 'showing_code'; qrValue: string; expiresAt: string }
  | { phase: 'waiting_for_approval'; matchCode?: string }
  | { phase: 'signing_in' }
  | { phase: 'cooling_down'; retryAt: number }
  | { phase: 'code_expired' }
  | { phase: 'signed_in' }
  | { phase: 'failed'; reason: FailureReason; message?: string };

type Needs = {
  api: RequesterApi;
  auth: RequesterAuth;
  onChange: (phase: RequesterPhase) => void;
  createClaim?: () => Promise<DeviceLinkClaim>;
};

const REDEEM_RETRIES = 1;
const TOLERATED_POLL_FAILURES = 5;
const PAUSE_AFTER_FAILURE_MS = 1_500;
/** Error codes that a retry would get again. */
const PERMANENT = ['NOT_FOUND', 'BAD_REQUEST', 'CONFLICT', 'TIMEOUT'];

const codeOf = (error: unknown) => (error as { data?: { code?: string } } | null)?.data?.code;
const messageOf = (error: unknown) => (error instanceof Error ? error.message : undefined);

/** One attempt to sign this device in with the help of another that is signed in. */
export class RequesterLink {
  phase: RequesterPhase = { phase: 'starting' };

  private claim: LinkClaim | undefined;
  private version = 0;
  private otpRequested = false;
  private redeemAttempts = 0;
  private redeeming = false;
  private readonly stopSignal = new AbortController();

  constructor(private readonly needs: Needs) {}

  get stopped() {
    return this.stopSignal.signal.aborted;
  }

  /** Shows codes for a signed-in device to scan. */
  showCode = () =>
    this.guard(async () => {
      const { claimSecret, claimHash } = await this.makeClaim();
      const code = await this.needs.api.createRequest({ claimHash });
      this.claim = { id: code.id, claimSecret };
      this.version = 1;
      if (this.stopped) return this.cancel();
      this.show(code);
      void this.rotate(code);
      await this.follow(this.claim);
    });

  /** Joins a signed-in device whose code was scanned here. */
  joinInvite = ({ id, qrSecret }: DeviceLinkQrPayload) =>
    this.guard(async () => {
      const { claimSecret, claimHash } = await this.makeClaim();
      const snapshot = await this.needs.api.scanInvite({ id, qrSecret, claimHash });
      this.claim = { id: snapshot.id, claimSecret };
      if (this.stopped) return this.cancel();
      await this.handle(snapshot, this.claim);
      await this.follow(this.claim);
    });

  stop = () => {
    if (this.stopped) return;
    this.stopSignal.abort();
    if (!this.redeeming && this.phase.phase !== 'signed_in') void this.cancel();
  };

  private makeClaim = () => (this.needs.createClaim ?? createDeviceLinkClaim)();

  private cancel = async () => {
    if (this.claim) await this.needs.api.cancelRequest(this.claim).catch(() => {});
  };

  private guard = async (run: () => Promise<void>) => {
    try {
      await run();
    } catch (error) {
      if (this.stopped) return;
      const reason = codeOf(error) === 'TOO_MANY_REQUESTS' ? 'rate_limited' : 'error';
      this.finish({ phase: 'failed', reason, message: messageOf(error) });
    }
  };

  private set = (phase: RequesterPhase) => {
    this.phase = phase;
    const isEnd = phase.phase === 'signed_in' || phase.phase === 'failed';
    if (!this.stopped || isEnd) this.needs.onChange(phase);
  };

  private finish = (phase: RequesterPhase) => {
    this.set(phase);
    this.stopSignal.abort();
  };

  private show = ({ id, qrSecret, expiresAt }: LinkRequestCode) =>
    this.set({ phase: 'showing_code', qrValue: encodeDeviceLinkQr({ kind: 'new_device', id, qrSecret }), expiresAt });

  private isShowing = () => !this.stopped && this.phase.phase === 'showing_code';

  private rotate = async (first: LinkRequestCode) => {
    let code = first;
    while (this.claim) {
      await sleep(code.rotateEveryMs, this.stopSignal.signal);
      if (!this.isShowing()) return;
      if (code.rotationsLeft <= 0) {
        this.set({ phase: 'code_expired' });
        this.stop();
        return;
      }
      try {
        code = await this.needs.api.rotateRequestCode(this.claim);
      } catch {
        // The last code stays on the screen until `follow` hears that it has expired.
        return;
      }
      if (!this.isShowing()) return;
      this.show(code);
    }
  };

  private follow = async (claim: LinkClaim) => {
    let failures = 0;
    while (!this.stopped) {
      let snapshot: LinkRequestSnapshot;
      try {
        snapshot = await this.needs.api.poll({ ...claim, sinceVersion: this.version }, this.stopSignal.signal);
      } catch (error) {
        if (this.stopped) return;
        failures += 1;
        if (PERMANENT.includes(codeOf(error) ?? '') || failures > TOLERATED_POLL_FAILURES) throw error;
        await sleep(PAUSE_AFTER_FAILURE_MS, this.stopSignal.signal);
        continue;
      }
      failures = 0;
      if (this.stopped) return;
      await this.handle(snapshot, claim);
    }
  };

  private handle = async (snapshot: LinkRequestSnapshot, claim: LinkClaim) => {
    const { version, state, matchCode, credential, failureReason } = snapshot;
    this.version = version;
    switch (state) {
      case 'scanned':
        return this.set({ phase: 'waiting_for_approval', matchCode });
      case 'awaiting_otp':
        return this.otpRequested ? undefined : this.requestOtp(claim);
      case 'ready':
        return credential && this.redeem(credential, claim);
      case 'consumed':
        return this.finish({ phase: 'signed_in' });
      case 'expired':
      case 'rejected':
      case 'cancelled':
        return this.finish({ phase: 'failed', reason: state });
      case 'failed': {
        const reason = failureReason === 'capture_ip_mismatch' ? 'capture_failed' : 'error';
        return this.finish({ phase: 'failed', reason });
      }
    }
  };

  private requestOtp = async (claim: LinkClaim) => {
    this.otpRequested = true;
    this.set({ phase: 'signing_in' });
    while (!this.stopped) {
      const { phone } = await this.needs.api.armOtpCapture(claim);
      const result = await this.needs.auth.requestPhoneOtp(phone);
      if (result.ok) return;
      if (result.retryAfterSeconds === null) {
        return this.finish({ phase: 'failed', reason: 'error', message: result.message });
      }
      const waitMs = result.retryAfterSeconds * 1000;
      this.set({ phase: 'cooling_down', retryAt: Date.now() + waitMs });
      await sleep(waitMs, this.stopSignal.signal);
      this.set({ phase: 'signing_in' });
    }
  };

  private redeem = async (credential: LinkCredential, claim: LinkClaim) => {
    this.set({ phase: 'signing_in' });
    this.redeeming = true;
    try {
      await this.needs.auth.redeem(credential);
    } catch (error) {
      this.redeeming = false;
      if (credential.method === 'phone_otp' && this.redeemAttempts < REDEEM_RETRIES) {
        this.redeemAttempts += 1;
        return this.requestOtp(claim);
      }
      return this.finish({ phase: 'failed', reason: 'error', message: messageOf(error) });
    }
    await this.needs.api.complete(claim).catch(() => {});
    this.finish({ phase: 'signed_in' });
  };
}
