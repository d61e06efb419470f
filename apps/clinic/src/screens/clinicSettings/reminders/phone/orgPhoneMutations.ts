import type { AppRouter } from '@quorvelane/server/router';
import { useMutation } from '@tanstack/react-query';
import type { inferRouterInputs } from '@trpc/server';
import { trpc } from '#/library/api/trpc';
import { useOrganization } from '#/library/user/organizationContext';

type Inputs = inferRouterInputs<AppRouter>['organizationPhoneNumbers'];

/** A call in the name of the clinic that is open. */
const useClinicCall = <Input extends { organizationId: string }, Answer>(call: (input: Input) => Promise<Answer>) => {
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: (input: Omit<Input, 'organizationId'>) => call({ ...input, organizationId } as Input),
    // Without a network it fails at once. It would else be made whenever there is one again, and send a code by surprise.
    networkMode: 'always',
  });
};

const { upsert, sendVerificationCode, verify } = trpc.organizationPhoneNumbers;

/** Gives the clinic a number, or finds it among those that it has. */
export const useUpsertOrgPhoneNumber = () => useClinicCall((input: Inputs['upsert']) => upsert.mutate(input));

export const useSendOrgPhoneOtp = () =>
  useClinicCall((input: Inputs['sendVerificationCode']) => sendVerificationCode.mutate(input));

export const useVerifyOrgPhone = () => useClinicCall((input: Inputs['verify']) => verify.mutate(input));
