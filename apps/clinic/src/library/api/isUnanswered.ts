import { TRPCClientError } from '@trpc/client';

/** Whether a call failed without an answer, as when the server can't be reached. */
export const isUnanswered = (error: unknown) => error instanceof TRPCClientError && !error.data;

/** The message of an unanswered call, in place of the browser's or phone's own. */
export const NO_ANSWER = 'لم يُجِب الخادم. يرجى التحقّق من الاتصال بالإنترنت ثم إعادة المحاولة.';
