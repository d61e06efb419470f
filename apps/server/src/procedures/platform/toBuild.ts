/*
 * Always throws NOT_IMPLEMENTED; its type fits whatever answer is expected.
 */
import { ApiError } from '../ApiError.ts';

export const toBuild = <Answer>(): Answer => {
  throw new ApiError('NOT_IMPLEMENTED');
};
