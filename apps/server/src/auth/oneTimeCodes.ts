import { createHmac, randomBytes, randomInt } from 'node:crypto';
import { CODE_ASKERS_MS, CODE_LIFETIME_MS } from '@quorvelane/domain/codeTimes';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { type Asker, messageLimitsOf, UsedUpByOthers } from '../limits/messageLimits.ts';
import { perStore } from '../store/perStore.ts';
import type { SignUp } from './accounts.ts';
import { toDigits } from './contacts.ts';
import { sameText } from './sameText.ts';

export type CodePurpose =
  'sign_in' | 'recovery' | 'email_change' | 'phone_change' | 'second_factor' | 'account_deletion' | 'clinic_phone';

type CodeRequest = {
  purpose: CodePurpose;
  /** The address or number that gets the code, or the id of the second factor or clinic's number that it confirms. */
  contact: string;
  /** The number that gets the code, if `contact` is an id. */
  recipient?: string;
  /** Null where the service itself demands the code. */
  asker: Asker | null;
  /**
   * The account whose change the code confirms. For a sign-in, also by a second factor, it is set only if no stranger
   * asks: the account knows the device.
   */
  accountId?: string;
  /** Set if the code may open a new account. */
  signUp?: SignUp;
  /**
   * Set for a code that is sent to nobody. It then only makes the last one new again: that may have been sent, and the
   * answers to guesses must be the same as after a real one.
   */
  isUnsent?: boolean;
};

export type Issued = {
  code: string;
  /** A secret for `confirmLink`, which proves the same as the code. */
  link: string;
  /**
   * For a code that could not be sent: another one can be asked for at once. In an outage it doesn't count as one that
   * its asker got.
   */
  forget(failure: { isOutage: boolean }): void;
};

/** Who tries a code. */
export type Guesser = {
  /**
   * Given where strangers can try codes. Then a few wrong tries end a code only for the network that asked for it:
   * strangers elsewhere could else end each one as soon as it is sent. Whoever gives it limits how often they guess.
   */
  network?: string;
  /** The account that knows this device. Only such devices can try a sign-in code that one of them asked for. */
  ownerId?: string;
};

export type ConfirmedCode = { contact: string; accountId: string | null; signUp?: SignUp };

type CodeRow = {
  id: number;
  contact: string;
  account_id: string | null;
  code_hash: string;
  sign_up: string | null;
  wrong_tries: number;
  sent_at: number;
  /** A network; null where the service itself demanded the code. */
  asked_from: string | null;
};

const TRIES_PER_CODE = 5;
const JUST_SENT_MS = 30_000;
/** Leaves time to find the message, and to enter its code. */
const SHARED_MS = CODE_LIFETIME_MS - 5 * MINUTE_MS;
/** Strangers can ask for these codes, and try them. */
const SIGN_IN_PURPOSES: readonly CodePurpose[] = ['sign_in', 'second_factor'];

const toConfirmedCode = ({ account_id, sign_up, contact }: CodeRow): ConfirmedCode => ({
  contact,
  accountId: account_id,
  signUp: sign_up ? (JSON.parse(sign_up) as SignUp) : undefined,
});

const isElsewhere = ({ network }: Guesser, { asked_from }: CodeRow): boolean =>
  network !== undefined && asked_from !== null && asked_from !== network;

/** Codes and links that prove that somebody reads a contact's messages. Each works once, and for a short time. */
export const oneTimeCodesOf = perStore((store) => {
  const { sqlite, transaction } = store;
  const select = sqlite.prepare<[CodePurpose, string, number], CodeRow>(
    'select * from one_time_codes where purpose = ? and contact = ? and sent_at > ?',
  );
  const selectByLink = sqlite.prepare<[CodePurpose, string, number], CodeRow>(
    'select * from one_time_codes where purpose = ? and link_hash = ? and sent_at > ?',
  );
  const selectSignUps = sqlite
    .prepare<[CodePurpose, string, number], string | null>(
      'select sign_up from one_time_codes where purpose = ? and contact = ? and sent_at > ?',
    )
    .pluck();
  const insert = sqlite.prepare(
    `insert into one_time_codes (purpose, contact, account_id, code_hash, link_hash, sign_up, sent_at, asked_from)
     values (?, ?, ?, ?, ?, ?, ?, ?)`,
  );
  const countWrongTry = sqlite.prepare('update one_time_codes set wrong_tries = wrong_tries + 1 where id = ?');
  const renewLast = sqlite.prepare<[number, string | null, string | null, CodePurpose, string, number]>(
    `update one_time_codes set wrong_tries = 0, sent_at = ?, asked_from = ?, sign_up = ?
     where purpose = ? and contact = ? and sent_at > ?`,
  );
  const setSignUp = sqlite.prepare('update one_time_codes set sign_up = ? where id = ?');
  const remove = sqlite.prepare('delete from one_time_codes where id = ?');
  const spendLink = sqlite.prepare<[number]>("update one_time_codes set link_hash = '' where id = ?");
  const makeOld = sqlite.prepare<[number, string]>(
    'update one_time_codes set sent_at = sent_at - ? where link_hash = ?',
  );
  const removeFormer = sqlite.prepare(
    'delete from one_time_codes where (purpose = ? and contact = ? and account_id is ?) or sent_at <= ?',
  );
  const removeChanges = sqlite.prepare<[string]>(
    "delete from one_time_codes where account_id = ? and purpose in ('email_change', 'phone_change')",
  );
  const removeWaysIn = sqlite.prepare<{ accountId: string }>(`
    delete from one_time_codes
    where (account_id = @accountId and purpose = 'recovery') or (
      purpose = 'sign_in' and contact in (
        select email from accounts where id = @accountId union all select phone from accounts where id = @accountId
      )
    )
  `);

  // Keyed hash (HMAC): a plain hash of six digits could be reversed by trying them all.
  const key = store.remember('one_time_code_key', () => randomBytes(32).toString('base64url'));
  const hashOf = (...parts: string[]) => createHmac('sha256', key).update(JSON.stringify(parts)).digest('base64url');
  const oldest = () => Date.now() - CODE_LIFETIME_MS;
  const forgotten = () => Date.now() - CODE_ASKERS_MS;
  const limits = messageLimitsOf(store);

  const listValid = (purpose: CodePurpose, contact: string, guesser: Guesser, since = oldest()): CodeRow[] =>
    select
      .all(purpose, contact, since)
      .filter((code) => code.wrong_tries < TRIES_PER_CODE || isElsewhere(guesser, code))
      .filter(({ account_id }) => !SIGN_IN_PURPOSES.includes(purpose) || !account_id || account_id === guesser.ownerId);

  /**
   * The sign-up to be kept with a code that is asked for now. People enter the last code that came, whoever had it sent:
   * also a neighbour, by a sign-up with their address. So the new account has a password only if everybody who asked
   * lately chose this one, and whoever only wanted to sign in takes nobody's sign-up away.
   */
  const toKeep = ({ purpose, contact, signUp }: CodeRequest): string | null => {
    const former = selectSignUps
      .all(purpose, contact, forgotten())
      .map((kept) => (kept ? (JSON.parse(kept) as SignUp) : undefined));
    const wanted = signUp ?? former.find(Boolean);
    if (!wanted) return null;
    const { address, browser, passwordHash } = wanted;
    const isSame = (other: SignUp | undefined) =>
      other?.address === address && other?.browser === browser && other?.passwordHash === passwordHash;
    const isContested = !signUp || former.some((other) => !other || other.isContested || !isSame(other));
    return JSON.stringify(isContested ? { address, browser, isContested } : signUp);
  };

  /** Makes a code that replaces the one before. */
  const issue = (request: CodeRequest): Issued => {
    const { purpose, contact, recipient, asker, accountId, isUnsent } = request;
    // Whoever owes the second factor gets codes only to a number that the account has confirmed. That is counted by
    // the factor: other accounts may have confirmed the same number.
    const counted = asker && 'accountId' in asker ? (recipient ?? contact) : contact;
    const giveBack = asker ? limits.take(purpose, counted, asker) : undefined;
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    const link = randomBytes(32).toString('base64url');
    const linkHash = hashOf(purpose, link);
    transaction(() => {
      const network = asker?.network ?? null;
      const kept = toKeep(request);
      if (isUnsent && renewLast.run(Date.now(), network, kept, purpose, contact, oldest()).changes > 0) return;
      removeFormer.run(purpose, contact, accountId ?? null, forgotten());
      const codeHash = hashOf(purpose, contact, code);
      insert.run(purpose, contact, accountId ?? null, codeHash, linkHash, kept, Date.now(), network);
    });
    return {
      code,
      link,
      forget: ({ isOutage }) => {
        // It stays remembered who asked, also for the codes before, which it has replaced.
        transaction(() => makeOld.run(CODE_LIFETIME_MS, linkHash));
        if (isOutage) giveBack?.();
      },
    };
  };

  /** Lets the last code that was sent to the contact answer this request, too; false if it is over soon. */
  const share = (request: CodeRequest): boolean =>
    transaction(() => {
      const { purpose, contact, asker, accountId } = request;
      const guesser = { network: asker?.network, ownerId: accountId };
      const last = listValid(purpose, contact, guesser, Date.now() - SHARED_MS).find(
        ({ account_id }) => account_id === (accountId ?? null),
      );
      if (last) setSignUp.run(toKeep(request), last.id);
      return last !== undefined;
    });

  return {
    /** Forgets the codes that would give an account another address or number, and those that open it. */
    endWaysIn: (accountId: string, { keepRecovery = false } = {}): void =>
      transaction(() => {
        removeChanges.run(accountId);
        if (!keepRecovery) removeWaysIn.run({ accountId });
      }),

    issue,

    /** Passwords of sign-ups with one contact get the same salt: their hashes then tell whether they are the same. */
    saltFor: (contact: string): Buffer => Buffer.from(hashOf('salt', contact), 'base64url'),

    /**
     * `issue` for somebody who may be a stranger. Undefined when no more may be sent since others have asked too often:
     * the last code that came then opens the account for whoever reads it.
     */
    issueOrShare: (request: CodeRequest): Issued | undefined => {
      try {
        return issue(request);
      } catch (error) {
        if (error instanceof UsedUpByOthers && share(request)) return undefined;
        throw error;
      }
    },

    /** Spends the code; undefined for a wrong, used or expired one. Blanks and Arabic digits do no harm. */
    confirm: (purpose: CodePurpose, contact: string, typed: string, guesser: Guesser = {}): ConfirmedCode | undefined =>
      transaction(() => {
        const hash = hashOf(purpose, contact, toDigits(typed));
        const valid = listValid(purpose, contact, guesser);
        const right = valid.find((row) => sameText(row.code_hash, hash));
        if (right) remove.run(right.id);
        else for (const code of valid) if (!isElsewhere(guesser, code)) countWrongTry.run(code.id);
        return right && toConfirmedCode(right);
      }),

    /**
     * Spends the link, and leaves the code that came with it: filters follow the links in a mail before anybody reads
     * it, and its reader must still get in.
     */
    confirmLink: (purpose: CodePurpose, link: string): ConfirmedCode | undefined =>
      transaction(() => {
        const row = selectByLink.get(purpose, hashOf(purpose, link), oldest());
        if (row) spendLink.run(row.id);
        return row && toConfirmedCode(row);
      }),

    isAwaited: (purpose: CodePurpose, contact: string, guesser: Guesser = {}): boolean =>
      listValid(purpose, contact, guesser).length > 0,

    /** Whether a code was asked for from there, and nobody there has tried one since. */
    isUntried: (purpose: CodePurpose, contact: string, guesser: Guesser): boolean =>
      listValid(purpose, contact, guesser).some((code) => code.wrong_tries === 0 && !isElsewhere(guesser, code)),

    /**
     * Seconds until another code can be sent. Until then the last one is on its way. `accountId` as for `issue`: a code
     * that a stranger has asked for, and can spoil, doesn't hold up the owner's.
     */
    secondsToNext: (purpose: CodePurpose, contact: string, accountId?: string): number => {
      const last = listValid(purpose, contact, { ownerId: accountId }, Date.now() - JUST_SENT_MS).find(
        ({ account_id }) => account_id === (accountId ?? null),
      );
      return last ? Math.ceil((last.sent_at + JUST_SENT_MS - Date.now()) / 1000) : 0;
    },
  };
});
