import { isLegacySyrianPound } from '@quorvelane/domain/currencies';
import { isSypResidualEmpty } from '@quorvelane/domain/syrianPounds';
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import { createLogger } from '#/library/logging/createLogger';

export type MoneyEntry = { currency: string; amount: number };

const logger = createLogger('PatientListItem');

const entriesOf = (column: string, json: string | null | undefined): readonly MoneyEntry[] => {
  if (!json) return [];
  try {
    return JSON.parse(json);
  } catch (error) {
    logger.error(`Failed to parse ${column}`, error);
    return [];
  }
};

/** The amounts that a patient still owes, by currency. */
export const unpaidOf = (json: string | null | undefined) =>
  entriesOf('remaining_amounts_json', json).filter(({ amount }) => hasPositiveAmount(amount));

/** A patient's credit, by currency. Less than one old Syrian pound doesn't count. */
export const creditsOf = (json: string | null | undefined) =>
  entriesOf('credit_balances_json', json).filter(
    ({ currency, amount }) =>
      hasPositiveAmount(amount) && !(isLegacySyrianPound(currency) && isSypResidualEmpty(amount)),
  );
