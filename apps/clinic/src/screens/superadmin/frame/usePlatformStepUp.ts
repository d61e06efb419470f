import type { Permission } from '@quorvelane/domain/permissions';
import { useCallback, useMemo } from 'react';
import { useRequestStepUp } from '#/components/permissions/stepUp';
import { serverNow } from '#/library/api/serverClock';
import { session$ } from '#/library/session/state';
import { StepUpDismissedError, withStepUp } from '#/library/session/stepUp';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { judgeStepUp } from './judgeStepUp';

type Guarded<Result> = { ran: true; result: Result } | { ran: false };

const now = () => new Date(serverNow());

/**
 * Runs an operator's change, after asking for a second factor if the permission demands a fresh one.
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
      // Judged again at the press: the factor may have expired while a form was open.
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
