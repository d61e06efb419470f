import { useSendOrgPhoneOtp } from './orgPhoneMutations';
import type { OrgPhoneNumber } from './useOrgPhoneNumbers';

/** A number to which a code was sent, and which waits to be verified by it. */
export type AwaitedPhone = Pick<OrgPhoneNumber, 'id' | 'value'> & {
  /** When another code can be sent, in milliseconds by the device's clock. */
  resendAt: number;
};

export const CODE_NOT_SENT = 'تعذّر إرسال رمز التحقق. يرجى إعادة المحاولة.';

export const useSendCode = () => {
  const { mutateAsync, isPending } = useSendOrgPhoneOtp();
  const sendCode = async ({ id, value }: Pick<OrgPhoneNumber, 'id' | 'value'>): Promise<AwaitedPhone> => {
    const { retryAfterSeconds } = await mutateAsync({ phoneNumberId: id });
    return { id, value, resendAt: Date.now() + retryAfterSeconds * 1000 };
  };
  return { sendCode, isPending };
};
