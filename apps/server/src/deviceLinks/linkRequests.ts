import { createHash, randomBytes, randomInt } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { sameText } from '../auth/sameText.ts';
import { perStore } from '../store/perStore.ts';

export type LinkState = 'pending' | 'scanned' | 'ready' | 'consumed' | 'expired' | 'rejected' | 'cancelled';

export type LinkRequester = {
  device: { kind: string; model?: string };
  client: { name: string };
  os: { name: string };
  address: string;
};

/** One device's way into an account with the help of another that is signed in. */
export type LinkRequest = {
  id: string;
  /** Who showed the code: the device that wants in, or the one that is in. */
  kind: 'new_device' | 'signed_in_device';
  /** Rises with each change that one of the devices waits for. */
  version: number;
  state: LinkState;
  /** When it expires in its present state. */
  until: number;
  /** Of the shown code and of the one before, which a camera may have read a moment ago. */
  secrets: { hash: string; until: number }[];
  rotationsLeft: number;
  /** Proves that a later call comes from the device that wants in. */
  claimHash: string | null;
  requester: LinkRequester | null;
  /** Whose account it leads into, once a signed-in device has a part in it. */
  accountId: string | null;
  /** The contact by which the device came in that lets the new one in; null where that is not known. */
  openedBy: string | null;
  /** How the device that lets the new one in was signed in: the new one has proved no more. */
  method: 'otp' | 'password';
  /** The number that the new device shows, among those that the other one offers. */
  match: { code: string; choices: string[] } | null;
  credentialHash: string | null;
};

export const ROTATE_EVERY_MS = 30_000;
const ROTATIONS = 5;
const FORMER_CODE_GRACE_MS = 10_000;
const INVITE_LIFETIME_MS = 3 * MINUTE_MS;
/** Both screens only wait then. */
const SCANNED_LIFETIME_MS = 3 * MINUTE_MS;
const READY_LIFETIME_MS = 2 * MINUTE_MS;
const KEPT_MS = 10 * MINUTE_MS;

const OPEN_STATES: readonly LinkState[] = ['pending', 'scanned', 'ready'];

const newText = () => randomBytes(24).toString('base64url');
export const hashOf = (text: string) => createHash('sha256').update(text).digest('hex');

const makeMatch = () => {
  const numbers = new Set<string>();
  while (numbers.size < 3) numbers.add(String(randomInt(10, 100)));
  const choices = [...numbers];
  return { code: choices[randomInt(3)] ?? '', choices };
};

export const linkRequestsOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string], { body: string }>('select body from link_requests where id = ?');
  const insert = sqlite.prepare('insert or replace into link_requests values (?, ?, ?)');
  const removeOld = sqlite.prepare('delete from link_requests where changed_at < ?');
  const selectOf = sqlite
    .prepare<[string], string>("select id from link_requests where json_extract(body, '$.accountId') = ?")
    .pluck();

  const changes = new EventEmitter().setMaxListeners(0);

  const save = (request: LinkRequest): LinkRequest =>
    transaction(() => {
      insert.run(request.id, JSON.stringify(request), Date.now());
      // Whoever waits goes on after the transaction, and reads what became of it.
      changes.emit(request.id);
      return request;
    });

  const change = (request: LinkRequest, changes: Partial<LinkRequest>): LinkRequest =>
    save({ ...request, ...changes, version: request.version + 1 });

  const find = (id: string): LinkRequest | undefined => {
    const row = select.get(id);
    if (!row) return undefined;
    const request = JSON.parse(row.body) as LinkRequest;
    const isOver = OPEN_STATES.includes(request.state) && Date.now() > request.until;
    return isOver ? change(request, { state: 'expired' }) : request;
  };

  const open = (details: Partial<LinkRequest> & Pick<LinkRequest, 'kind' | 'until'>) => {
    removeOld.run(Date.now() - KEPT_MS);
    const qrSecret = newText();
    const request = save({
      id: newText(),
      version: 1,
      state: 'pending',
      secrets: [{ hash: hashOf(qrSecret), until: details.until }],
      rotationsLeft: 0,
      claimHash: null,
      requester: null,
      accountId: null,
      openedBy: null,
      method: 'otp',
      match: null,
      credentialHash: null,
      ...details,
    });
    return { request, qrSecret };
  };

  return {
    find,

    /** Waits until the request may have changed, also by expiring, or the signal is aborted. */
    untilChanged: async ({ id, state, until }: LinkRequest, signal: AbortSignal): Promise<void> => {
      const lifeMs = Math.max(0, until - Date.now()) + 1;
      const signals = OPEN_STATES.includes(state) ? [signal, AbortSignal.timeout(lifeMs)] : [signal];
      await once(changes, id, { signal: AbortSignal.any(signals) }).catch(() => {
        // The time is over.
      });
    },

    openRequest: (claimHash: string, requester: LinkRequester) =>
      open({
        kind: 'new_device',
        until: Date.now() + ROTATE_EVERY_MS * (ROTATIONS + 1) + FORMER_CODE_GRACE_MS,
        rotationsLeft: ROTATIONS,
        claimHash,
        requester,
      }),

    openInvite: (accountId: string) =>
      open({ kind: 'signed_in_device', until: Date.now() + INVITE_LIFETIME_MS, accountId }),

    /** Keeps the version, since no device waits for a new code. */
    rotate: (request: LinkRequest) => {
      const qrSecret = newText();
      const now = Date.now();
      const former = request.secrets.slice(0, 1).map(({ hash }) => ({ hash, until: now + FORMER_CODE_GRACE_MS }));
      const secrets = [{ hash: hashOf(qrSecret), until: request.until }, ...former];
      return { request: save({ ...request, secrets, rotationsLeft: request.rotationsLeft - 1 }), qrSecret };
    },

    knowsSecret: ({ secrets }: LinkRequest, qrSecret: string): 'yes' | 'no' | 'late' => {
      const secret = secrets.find(({ hash }) => sameText(hash, hashOf(qrSecret)));
      if (!secret) return 'no';
      return secret.until < Date.now() ? 'late' : 'yes';
    },

    scan: (request: LinkRequest, accountId: string) =>
      change(request, { state: 'scanned', accountId, until: Date.now() + SCANNED_LIFETIME_MS }),

    join: (request: LinkRequest, claimHash: string, requester: LinkRequester) =>
      change(request, {
        state: 'scanned',
        claimHash,
        requester,
        match: makeMatch(),
        until: Date.now() + SCANNED_LIFETIME_MS,
      }),

    approve: (request: LinkRequest, opener: Pick<LinkRequest, 'openedBy' | 'method'>) =>
      change(request, { state: 'ready', ...opener, until: Date.now() + READY_LIFETIME_MS }),
    end: (request: LinkRequest, state: 'rejected' | 'cancelled') => change(request, { state }),

    /** Ends whatever may still lead into an account; a device that waits has to begin anew. */
    endAll: (accountId: string): void =>
      transaction(() => {
        for (const id of selectOf.all(accountId)) {
          const request = find(id);
          if (request && OPEN_STATES.includes(request.state)) change(request, { state: 'expired' });
        }
      }),

    /** Makes a new credential whenever one is handed out, since only its hash is stored. */
    makeCredential: (request: LinkRequest): string => {
      const credential = `${request.id}.${newText()}`;
      save({ ...request, credentialHash: hashOf(credential) });
      return credential;
    },

    /** Spends a credential; answers whose account it opens. */
    redeem: (credential: string): LinkRequest | undefined =>
      transaction(() => {
        const request = find(credential.split('.')[0] ?? '');
        if (request?.state !== 'ready' || !request.credentialHash) return undefined;
        if (!sameText(request.credentialHash, hashOf(credential))) return undefined;
        return change(request, { state: 'consumed', credentialHash: null });
      }),
  };
});
