import { TRPCClientError } from '@trpc/client';

/** Whether a call failed because the server could not be reached: it has said nothing. */
export const isUnanswered = (error: unknown) => error instanceof TRPCClientError && !error.data;

/** What such a failure says, in place of the words of the browser or phone. */
export const NO_ANSWER = 'لم يُجِب الخادم. يرجى التحقّق من الاتصال بالإنترنت ثم إعادة المحاولة.';
