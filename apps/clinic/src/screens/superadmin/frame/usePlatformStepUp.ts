import { amrFreshness, type Permission, readAssuranceClaims } from '@quorvelane/domain/permissions';
import { stepUpRuleFor } from '@quorvelane/domain/platformPermissions';
import { useCallback, useMemo } from 'react';
import { useRequestStepUp } from '../../../components/permissions/stepUp';
import { serverNow } from '../../../library/api/serverClock';
import { session$ } from '../../../library/session/state';
import { StepUpDismissedError, withStepUp } from '../../../library/session/stepUp';
import { useSupabaseSession } from '../../../library/session/useSupabaseSession';

type AssuranceReason = { type: 'assurance'; code: 'mfa_required' | 'mfa_stale'; maxAgeMinutes: number };
type StepUpState = { isRequired: boolean; isSatisfied: boolean; reason: AssuranceReason | null };
type Guarded<Result> = { ran: true; result: Result } | { ran: false };

/** Whether the session has shown a second factor as lately as the permission asks for. */
export const judgeStepUp = (permission: Permission, token: string | undefined, now: Date): StepUpState => {
  const rule = stepUpRuleFor(permission);
  if (!rule) return { isRequired: false, isSatisfied: true, reason: null };
  const { maxAgeMinutes } = rule;
  const refuse = (code: AssuranceReason['code']): StepUpState => ({
    isRequired: true,
    isSatisfied: false,
    reason: { type: 'assurance', code, maxAgeMinutes },
  });
  const { aal, amr } = readAssuranceClaims(token ?? '');
  if (aal !== 'aal2') return refuse('mfa_required');
  const isFresh = amrFreshness({ amr, maxAgeSeconds: maxAgeMinutes * 60, now }) === 'fresh';
  return isFresh ? { isRequired: true, isSatisfied: true, reason: null } : refuse('mfa_stale');
};

const now = () => new Date(serverNow());

/**
 * Runs what an operator changes, after a second factor where it must be fresh.
 *
 *     const { guard } = usePlatformStepUp({ on: 'users', action: 'ban' }, { reason: 'لحظر حساب مستخدم' });
 *     const { ran } = await guard(() => ban.mutateAsync({ userId }));
 */
export const usePlatformStepUp = ({ on, action }: Permission, { reason }: { reason?: string } = {}) => {
  const requestStepUp = useRequestStepUp();
  const [session] = useSupabaseSession();
  const token = session?.access_token;
  const state = useMemo(() => judgeStepUp({ on, action }, token, now()), [on, action, token]);

  const guard = useCallback(
    async <Result>(operation: () => Promise<Result>): Promise<Guarded<Result>> => {
      // Judged at the press: a form may have stood open for longer than the factor counts.
      const { isSatisfied } = judgeStepUp({ on, action }, session$.peek()?.access_token, now());
      if (!isSatisfied && !(await requestStepUp({ reason }))) return { ran: false };
      try {
        return { ran: true, result: await withStepUp(operation, reason) };
      } catch (error) {
        if (error instanceof StepUpDismissedError) return { ran: false };
        throw error;
      }
    },
    [on, action, reason, requestStepUp],
  );
  return { ...state, guard };
};
