import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useRequestStepUp } from '#/components/permissions/stepUp';
import { refusalCode } from '#/library/api/refusalCode';
import { useTRPC } from '#/library/signedIn/useTRPC';
import { StepUpCancelledError, stepUpReason } from './sessionErrors';

/** Signs the account out on another device. */
export const useRevokeSession = () => {
  const queries = useQueryClient();
  const { sessions } = useTRPC();
  const requestStepUp = useRequestStepUp();
  // Without a network it must fail at once: a device that is signed out hours later is no help.
  const { mutateAsync, isPending, variables } = useMutation(sessions.revoke.mutationOptions({ networkMode: 'always' }));

  const attempt = async (sessionId: string) => {
    const refresh = () => void queries.invalidateQueries(sessions.list.queryFilter());
    try {
      const answer = await mutateAsync({ sessionId });
      queries.setQueryData(sessions.list.queryKey(), (known) =>
        known?.map((session) => (session.id === sessionId ? { ...session, ...answer } : session)),
      );
      refresh();
      return answer;
    } catch (error) {
      if (refusalCode(error) !== 'NOT_FOUND') throw error;
      // The session had ended already.
      refresh();
    }
  };

  const revoke = async (sessionId: string) => {
    try {
      return await attempt(sessionId);
    } catch (error) {
      if (!stepUpReason(error)) throw error;
      if (!(await requestStepUp({ reason: 'لتسجيل الخروج من جهاز آخر' }))) throw new StepUpCancelledError();
      return attempt(sessionId);
    }
  };

  return { revoke, isPending, variables };
};
