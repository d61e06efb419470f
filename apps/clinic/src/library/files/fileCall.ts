import { attDebugError } from './attDebug';
import type { TransferApiError } from './TransferApiError';

export type Procedure<Fields, Answer> = {
  mutate(fields: Fields & { organizationId?: string }, options: { signal?: AbortSignal }): Promise<Answer>;
};

export type FileCall<Fields, Answer> = (
  request: Fields & { organizationId: string | null; signal?: AbortSignal },
) => Promise<Answer>;

/** A call about one file. It names no clinic for a person's own file, such as the profile picture. */
export const fileCall =
  <Fields extends object, Answer>(
    name: string,
    procedure: Procedure<Fields, Answer>,
    ApiError: new (failure: unknown) => TransferApiError,
  ): FileCall<Fields, Answer> =>
  async ({ organizationId, signal, ...fields }) => {
    try {
      const owned = organizationId ? { ...fields, organizationId } : fields;
      return await procedure.mutate(owned as unknown as Fields, { signal });
    } catch (failure) {
      attDebugError(name, 'the call failed', failure);
      throw new ApiError(failure);
    }
  };
