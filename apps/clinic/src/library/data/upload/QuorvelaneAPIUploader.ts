import {
  MAX_UPLOAD_BYTES,
  RefusalCode,
  type UploadChange,
  type UploadResult,
  type UploadTransaction,
} from '@quorvelane/domain/upload';
import { isUnanswered } from '#/library/api/isUnanswered';
import { refusalCode } from '#/library/api/refusalCode';
import { createLogger } from '#/library/logging/createLogger';
import { signalAuthFailure } from '#/library/session/state';
import { createApiClient } from './createApiClient';
import { packTransactions } from './packTransactions';

const logger = createLogger('PowerSync');

/**
 * The server's answer. After "retry" and "unheard" the transactions stay in the queue, and are sent again later; "unheard"
 * says that the failure is none of theirs.
 */
export type UploadAnswer = UploadResult | 'retry' | 'unheard';

type Value = Record<string, unknown>;

export const isUnauthorized = (error: unknown) => refusalCode(error) === 'UNAUTHORIZED';

/** Whether the line broke, or the server was busy. A page in place of an answer may be that of a filter for what is sent. */
const isUnheard = (error: unknown) =>
  refusalCode(error) === 'TOO_MANY_REQUESTS' ||
  (isUnanswered(error) && !((error as Error).cause instanceof SyntaxError));

/**
 * Refuses a transaction that is too large for any request, in place of the server. Otherwise it would be repeated for
 * ever, and block all later changes.
 */
const refuseTooLarge = (transactions: readonly UploadTransaction[]): UploadResult => ({
  status: 'success',
  refused: [
    {
      client_change_ids: transactions.flatMap(({ changes }) => changes.map((change) => change.client_change_id)),
      code: RefusalCode.BadValue,
      message: 'ما حُفظ دفعةً واحدة أكبر مما يتسع له الخادم. يجب تقسيمه إلى دفعات أصغر.',
    },
  ],
});

/** Sends local writes to the server. It never throws: a failure is an answer, too. */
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
      const { packed, unpackedBytes } = await packTransactions(transactions, this.#sentOf);
      if (unpackedBytes > MAX_UPLOAD_BYTES) return refuseTooLarge(transactions);
      const { sync } = createApiClient(accessToken);
      const procedure = this.shouldUseTransactionalUpload() ? sync.uploadTransactional : sync.upload;
      const { result } = await procedure.mutate(packed as never);
      return result;
    } catch (error) {
      if (isUnauthorized(error)) signalAuthFailure();
      logger.warn(`Local changes wait for the server: ${error instanceof Error ? error.message : error}`);
      return isUnheard(error) ? 'unheard' : 'retry';
    }
  }

  readonly #sentOf = ({ value, ...change }: UploadChange): UploadChange => ({
    ...change,
    value: value && this.adaptRecord(value, null),
  });
}
