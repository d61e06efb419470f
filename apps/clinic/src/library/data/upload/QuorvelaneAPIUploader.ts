import type { UploadRequest, UploadResult, UploadTransaction } from '@quorvelane/domain/upload';
import { TRPCClientError } from '@trpc/client';
import { createLogger } from '../../logging/createLogger';
import { signalAuthFailure } from '../../session/state';
import { createApiClient } from './createApiClient';

const logger = createLogger('PowerSync');

/** "retry": the transaction stays in the queue and is sent again later. */
export type UploadAnswer = UploadResult | 'retry';

type Value = Record<string, unknown>;

export const isUnauthorized = (error: unknown) =>
  error instanceof TRPCClientError && error.data?.code === 'UNAUTHORIZED';

/** Sends local writes to the server. It never fails: what went wrong is tried again. */
export class QuorvelaneAPIUploader {
  constructor(
    private readonly getAccessToken: () => Promise<string | null>,
    private readonly adaptRecord: (value: Value, previous: null) => Value,
    private readonly shouldUseTransactionalUpload: () => boolean,
  ) {}

  async upload(transactions: readonly UploadTransaction[]): Promise<UploadAnswer> {
    try {
      const accessToken = await this.getAccessToken();
      if (!accessToken) {
        signalAuthFailure();
        return 'retry';
      }
      const { sync } = createApiClient(accessToken);
      const procedure = this.shouldUseTransactionalUpload() ? sync.uploadTransactional : sync.upload;
      const { result } = await procedure.mutate(this.#requestOf(transactions));
      return result;
    } catch (error) {
      if (isUnauthorized(error)) signalAuthFailure();
      logger.warn(`Local changes wait for the server: ${error instanceof Error ? error.message : error}`);
      return 'retry';
    }
  }

  #requestOf(transactions: readonly UploadTransaction[]): UploadRequest {
    return {
      transactions: transactions.map(({ id, client_db_id, changes }) => ({
        id: id ?? null,
        client_db_id,
        changes: changes.map(({ operation, table_name, id, row_id, value, previous, write_id, client_change_id }) => ({
          operation,
          table_name,
          id,
          row_id,
          value: value && this.adaptRecord(value, null),
          previous,
          write_id,
          client_change_id,
        })),
      })),
    };
  }
}
