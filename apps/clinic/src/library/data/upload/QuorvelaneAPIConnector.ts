/*
 * Turns the local PowerSync queue into upload requests, and the Supabase session into credentials
 * for the sync stream. Both paths read the session through one method, which rejects a session of
 * any user but the owner. For an upload, queued entries are read one transaction at a time,
 * reshaped into changes, and handed to the inherited upload handler together with callbacks for
 * setting refusals aside and completing. For the stream, a token from the API is preferred, and
 * the session's own access token is the fallback.
 */
import type { CommonPowerSyncDatabase, PowerSyncBackendConnector, PowerSyncCredentials } from '@powersync/common';
import { mergedColumns } from '@quorvelane/domain/mergedColumns';
import { isTableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import type { AuthClient } from '@supabase/auth-js';
import { refusalCode } from '#/library/api/refusalCode';
import { createLogger } from '#/library/logging/createLogger';
import { SESSION_LOOKUP_DEADLINE_MS, withDeadline } from '#/library/session/deadlines';
import { isWorkingOffline$ } from '#/library/session/offline';
import { signalAuthFailure } from '#/library/session/state';
import { inSteps } from '#/utils/inSteps';
import { keepSentDeletions } from '../restore/sentDeletions';
import { createApiClient } from './createApiClient';
import { GenericConnector, type QueuedTransaction } from './GenericConnector';
import { makeLateRefusals } from './lateRefusals';
import { isUnauthorized, QuorvelaneAPIUploader } from './QuorvelaneAPIUploader';
import { type QueuedEntries, type QueuedEntry, readNextTransaction } from './readNextTransaction';
import { keepRefusedChanges } from './refusedChanges';

const logger = createLogger('PowerSync');

type HostedAuth = { auth: Pick<InstanceType<typeof AuthClient>, 'getSession'> };
type StreamToken = { token: string; expiresAt?: Date };

export type StreamCredentials = PowerSyncCredentials & { userID: string };

const OPERATIONS: Record<string, UploadChange['operation']> = { PUT: 'insert', PATCH: 'update', DELETE: 'delete' };

/** The ids of transfers between wallets whose amounts were changed. */
const changedTransfersIn = (entries: readonly QueuedEntry[]) =>
  new Set(
    entries.flatMap(({ opData = {}, previousValues }) =>
      'amount' in opData ? (previousValues?.transfer_group_id ?? []) : [],
    ),
  );

/**
 * The changed columns, and those that make sense only together with them, as the user saw them: an amount's currency,
 * and the amount that reached the other wallet.
 */
const sentValueOf = ({ opData = {}, previousValues }: QueuedEntry, changedTransfers: ReadonlySet<unknown>) => {
  // The transfer id serves only to find the other side, so it is taken out and not sent as part of
  // the value. With a previous amount of 40 in EUR and a new amount of 50, the result is amount 50
  // and currency EUR. If only a note changed, and it has no previous value here, the note goes
  // alone, unless the row's transfer is among the changed ones.
  const { transfer_group_id: transfer, ...previous } = previousValues ?? {};
  const money = Object.entries(previous).filter(([, value]) => value !== null);
  return changedTransfers.has(transfer) || Object.keys(previous).some((column) => column in opData)
    ? { ...Object.fromEntries(money), ...opData }
    : opData;
};

/** Whether the server merges changes of the table's rows with what another device has changed meanwhile. */
const isMerged = (table: string) => table === 'transactions' || (isTableName(table) && mergedColumns(table).length > 0);

const changeOf = (entry: QueuedEntry, changedTransfers: ReadonlySet<unknown>): UploadChange => {
  const { op, id, table, clientId } = entry;
  const operation = OPERATIONS[op];
  // The lookup's type hides that an unlisted key yields undefined, so this check has to stay.
  if (!operation) throw new Error(`Unknown update type: ${op}`);
  return {
    operation,
    table_name: table,
    id,
    row_id: id,
    ...(operation !== 'delete' && { value: sentValueOf(entry, changedTransfers) }),
    ...((operation === 'delete' || isMerged(table)) && { previous: entry.previousValues }),
    client_change_id: clientId,
  };
};

const fetchStreamToken = async (accessToken: string): Promise<StreamToken | null> => {
  const { powersync } = createApiClient(accessToken);
  try {
    return await powersync.credentials.mutate();
  } catch (error) {
    const code = refusalCode(error);
    if (code === 'NOT_FOUND') return null;
    // Only these two refusals lead to the second request. If that fails as well, its error is
    // dropped and the first one is thrown. FORBIDDEN is thrown without signalling an auth failure.
    if (code !== 'UNAUTHORIZED' && code !== 'FORBIDDEN') throw error;
    const banned = await powersync.bannedCredentials.mutate().catch(() => null);
    if (banned) return banned;
    if (isUnauthorized(error)) signalAuthFailure();
    throw error;
  }
};

/** Connects one user's sync engine to the server: it gets credentials for the stream, and uploads local changes. */
export class QuorvelaneAPIConnector extends GenericConnector implements PowerSyncBackendConnector {
  #clientDbId: Promise<string> | undefined;
  readonly lateRefusals: ReturnType<typeof makeLateRefusals>;

  constructor(
    private readonly powersyncUrl: string,
    readonly client: HostedAuth,
    adaptRecord: ConstructorParameters<typeof QuorvelaneAPIUploader>[1],
    shouldUseTransactionalUpload: () => boolean,
    /** The owner of the database: nobody else's session may send or fetch for it. */
    private readonly userId: string,
  ) {
    // The arrow function may mention `this` before `super` only because nothing calls it until
    // construction is done.
    const getAccessToken = async () => (await this.#readSession('sync upload')).session?.access_token ?? null;
    super(new QuorvelaneAPIUploader(getAccessToken, adaptRecord, shouldUseTransactionalUpload), isWorkingOffline$);
    this.lateRefusals = makeLateRefusals(userId, async () => createApiClient((await getAccessToken()) ?? ''));
  }

  fetchCredentials = async (): Promise<StreamCredentials> => {
    const { session, error } = await this.#readSession('powersync credentials');
    if (!session || error) {
      signalAuthFailure();
      throw new Error(`Could not fetch Supabase credentials: ${error ?? null}`);
    }
    const stream = await fetchStreamToken(session.access_token);
    // The expiry must belong to the token that is sent: a stream token without one stays without,
    // and does not borrow the session's. The session counts in seconds and Date in milliseconds,
    // so 1700000000 becomes 1700000000000.
    return {
      endpoint: this.powersyncUrl,
      token: stream?.token ?? session.access_token ?? '',
      expiresAt: stream ? stream.expiresAt : session.expires_at ? new Date(session.expires_at * 1000) : undefined,
      userID: session.user.id,
    };
  };

  uploadData = (database: CommonPowerSyncDatabase): Promise<void> =>
    this.uploadDataWithTransactionHandler({
      getNextTransaction: async (previous, room) => {
        // Reading goes on after the last change of the previous transaction, which is why the
        // changes must keep the order of their entries.
        const transaction = await readNextTransaction(database, previous?.changes.at(-1)?.client_change_id, room);
        return transaction && this.#queued(database, transaction);
      },
      setAside: (refused) => keepRefusedChanges(database, refused),
      expectRefusals: this.lateRefusals.expect,
      completeTransaction: async ({ changes, complete }) => {
        // The table is gone if a tab was opened whose earlier build has none. What was sent must leave the queue anyway.
        await keepSentDeletions(database, changes).catch((error) =>
          logger.error('Deletions were not noted, and would be undone by a restored server', error),
        );
        // Completing comes last, so that a stop between the two steps cannot leave deletions out
        // of the queue but not yet noted.
        await complete();
      },
    });

  async #queued(database: CommonPowerSyncDatabase, queued: QueuedEntries): Promise<QueuedTransaction> {
    const { transactionId, entries, size, complete } = queued;
    // Collected over the whole transaction first, since one side of a transfer may be queued
    // before the side whose amount changed.
    const changedTransfers = changedTransfersIn(entries);
    const changes: UploadChange[] = [];
    await inSteps(entries, (entry) => void changes.push(changeOf(entry, changedTransfers)));
    return { id: transactionId, client_db_id: await this.#getClientDbId(database), changes, size, complete };
  }

  #getClientDbId(database: CommonPowerSyncDatabase): Promise<string | undefined> {
    // Keeps the promise, not its result, so that simultaneous callers share one lookup. A failed
    // lookup is forgotten and tried again next time, while the current upload goes on without the
    // id.
    this.#clientDbId ??= database.getClientId();
    return this.#clientDbId.catch(() => {
      this.#clientDbId = undefined;
      return undefined;
    });
  }

  async #readSession(purpose: string) {
    const { data, error } = await withDeadline(
      this.client.auth.getSession(),
      SESSION_LOOKUP_DEADLINE_MS,
      `supabase.auth.getSession (${purpose})`,
    );
    // Throws instead of returning no session, which `fetchCredentials` would report as an auth
    // failure. During an upload the uploader catches it, and the transactions stay queued.
    if (data.session && data.session.user.id !== this.userId) throw new Error('The session is another user’s');
    return { session: data.session, error };
  }
}
