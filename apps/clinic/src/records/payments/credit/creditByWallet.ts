import { roundToCents } from '@quorvelane/domain/currencies';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { hasPositiveAmount, PATIENT_CREDIT_DEPOSIT_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '#/library/data/among';
import { creditEffectiveCurrencySql } from '#/records/patients/patientCreditSql';
import { creditBalanceSql, patientCreditRows } from './patientBalance';

/** The part of a patient's credit in one currency that a wallet holds. `walletId: null` is the default wallet. */
export type WalletCreditBalance = { walletId: string | null; balance: number; firstDepositAt: string | null };
export type WalletCreditShare = { walletId: string | null; amount: number };

export const getPatientCreditByWallet = async (
  db: Kysely<ClinicDatabase>,
  { patientProfileId, currency }: { patientProfileId: string; currency: string },
): Promise<WalletCreditBalance[]> => {
  const firstDepositSql = sql<string | null>`min(case when kind in ${among(PATIENT_CREDIT_DEPOSIT_KINDS)}
    then paid_at end)`;
  // An overpayment that became credit may be in a wallet of another currency, the one that was handed over. That wallet
  // can't give it back in the credit's currency, so the credit's default wallet does.
  const walletIdSql = sql<string | null>`case when exists (
    select 1 from wallets where wallets.id = transactions.wallet_id and wallets.currency <> ${currency}
  ) then null else transactions.wallet_id end`;
  const rows = await patientCreditRows(db, patientProfileId)
    .where(creditEffectiveCurrencySql, '=', currency)
    .select([walletIdSql.as('walletId'), creditBalanceSql.as('balance'), firstDepositSql.as('firstDepositAt')])
    .groupBy(walletIdSql)
    .execute();
  return rows.map((row) => ({ ...row, balance: Number(row.balance) }));
};

/** Sorts after any date. */
const NEVER = '~';
const byFirstDeposit = ({ firstDepositAt: one }: WalletCreditBalance, { firstDepositAt: other }: WalletCreditBalance) =>
  Number((one ?? NEVER) > (other ?? NEVER)) - Number((one ?? NEVER) < (other ?? NEVER));

/**
 * Takes an amount from the wallets that hold the credit, the oldest deposits first, and lowers the balances in
 * `wallets`. What they lack is charged to the default wallet.
 */
export const splitCreditAcrossWallets = (
  amount: number,
  wallets: readonly WalletCreditBalance[],
): WalletCreditShare[] => {
  const shares: WalletCreditShare[] = [];
  let rest = roundToCents(amount);
  const funded = wallets.filter(({ balance }) => hasPositiveAmount(balance)).sort(byFirstDeposit);
  for (const wallet of funded) {
    const taken = roundToCents(Math.min(rest, wallet.balance));
    if (!hasPositiveAmount(taken)) continue;
    wallet.balance = roundToCents(wallet.balance - taken);
    rest = roundToCents(rest - taken);
    shares.push({ walletId: wallet.walletId, amount: taken });
  }
  if (!hasPositiveAmount(rest)) return shares;
  const ofDefault = shares.find(({ walletId }) => walletId === null);
  if (ofDefault) ofDefault.amount = roundToCents(ofDefault.amount + rest);
  else shares.push({ walletId: null, amount: rest });
  return shares;
};
