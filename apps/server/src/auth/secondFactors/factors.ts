import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../../store/perStore.ts';
import { AuthError } from '../AuthError.ts';

export type Factor = {
  id: string;
  account_id: string;
  type: 'totp' | 'phone' | 'webauthn';
  friendly_name: string | null;
  /** Of a phone; digits only. */
  phone: string | null;
  /** Of an authenticator app, which needs it as it is: it can't be kept hashed. */
  secret: string | null;
  /** The half minute of the last code that was used. */
  last_step: number;
  /** A `NewPasskey` as JSON, from the first verification on. */
  passkey: string | null;
  status: 'unverified' | 'verified';
  created_at: string;
  updated_at: string;
};

/**
 * The last digits of the number that gets the codes: enough for its owner to know which phone it is. Whoever has only
 * the password reads them, too.
 */
export const phoneEndingOf = ({ phone }: Factor): string | undefined => phone?.slice(-4);

export type NewFactor = Pick<Factor, 'account_id' | 'type' | 'friendly_name' | 'phone' | 'secret'>;

const MOST_FACTORS = 10;
const UNVERIFIED_LIFETIME_MS = DAY_MS;

export const factorsOf = perStore(({ sqlite, transaction }) => {
  const select = sqlite.prepare<[string, string], Factor>(
    "select * from second_factors where account_id = ? and (status = 'verified' or created_at > ?) order by created_at",
  );
  const insert = sqlite.prepare<Factor>(`
    insert into second_factors values (
      @id, @account_id, @type, @friendly_name, @phone, @secret, @last_step, @passkey, @status, @created_at, @updated_at
    )
  `);
  const remove = sqlite.prepare('delete from second_factors where id = ?');
  const verify = sqlite.prepare<Factor>(`
    update second_factors set status = 'verified', last_step = @last_step, passkey = @passkey, updated_at = @updated_at
    where id = @id
  `);

  /** Set-ups that were never finished vanish after a day. */
  const list = (accountId: string): Factor[] =>
    select.all(accountId, new Date(Date.now() - UNVERIFIED_LIFETIME_MS).toISOString());

  return {
    list,
    hasVerified: (accountId: string): boolean => list(accountId).some(({ status }) => status === 'verified'),

    /** Takes the place of a set-up under the same name that was never finished. */
    enroll: (details: NewFactor): Factor =>
      transaction(() => {
        const sameName = list(details.account_id).filter(
          ({ friendly_name, type }) =>
            friendly_name === details.friendly_name && (friendly_name !== null || type === details.type),
        );
        for (const { id, status, friendly_name } of sameName) {
          if (status === 'unverified') remove.run(id);
          else if (friendly_name !== null) {
            throw new AuthError(422, 'mfa_factor_name_conflict', 'A factor with this friendly name already exists');
          }
        }
        if (list(details.account_id).length >= MOST_FACTORS) {
          throw new AuthError(422, 'too_many_enrolled_mfa_factors', 'Maximum number of enrolled factors reached');
        }
        const now = new Date().toISOString();
        const factor: Factor = {
          ...details,
          id: randomUUID(),
          last_step: 0,
          passkey: null,
          status: 'unverified',
          created_at: now,
          updated_at: now,
        };
        insert.run(factor);
        return factor;
      }),

    markVerified: (factor: Factor) =>
      void transaction(() => verify.run({ ...factor, updated_at: new Date().toISOString() })),

    remove: (id: string) => void transaction(() => remove.run(id)),
  };
});
