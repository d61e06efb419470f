import type { z } from 'zod';
import { rest } from '../jobs/inSteps.ts';
import { ApiError } from './ApiError.ts';

const READ_AT_ONCE = 2000;

/**
 * Checks what a device sends by tens of thousands, while others are served. What is read takes the place of what was
 * sent: an import has no room in the memory for both.
 */
export const readEach = async <T>(schema: z.ZodType<T>, sent: T[], signal: AbortSignal): Promise<void> => {
  for (const [index, one] of sent.entries()) {
    const { data } = schema.safeParse(one);
    if (!data) throw new ApiError('BAD_REQUEST');
    sent[index] = data;
    if (index % READ_AT_ONCE === 0) await rest(signal);
  }
};
