import type { AppRouter } from '@quorvelane/server/router';
import { useMutation } from '@tanstack/react-query';
import type { inferRouterInputs } from '@trpc/server';
import { trpc } from '#/library/api/trpc';
import { useOrganization } from '#/library/user/organizationContext';

type Inputs = inferRouterInputs<AppRouter>['organizationPhoneNumbers'];

/** A mutation that adds the id of the open clinic to its input. */
const useClinicCall = <Input extends { organizationId: string }, Answer>(call: (input: Input) => Promise<Answer>) => {
  const { organizationId } = useOrganization();
  return useMutation({
    mutationFn: (input: Omit<Input, 'organizationId'>) => call({ ...input, organizationId } as Input),
    // Without a network it fails at once. Otherwise it would run on reconnecting, and send a code that nobody expects.
    networkMode: 'always',
  });
};

const { upsert, sendVerificationCode, verify } = trpc.organizationPhoneNumbers;

/** Adds a number to the clinic, or finds it if the clinic has it already. */
export const useUpsertOrgPhoneNumber = () => useClinicCall((input: Inputs['upsert']) => upsert.mutate(input));

export const useSendOrgPhoneOtp = () =>
  useClinicCall((input: Inputs['sendVerificationCode']) => sendVerificationCode.mutate(input));

export const useVerifyOrgPhone = () => useClinicCall((input: Inputs['verify']) => verify.mutate(input));
