import type { Page } from 'playwright-core';
import { dataSystemOf } from '../../e2e/support/dataSystemOf.ts';
import { medianOf } from './medianOf.ts';
import { measureOpening, waitForRest } from './openings.ts';
import type { Line } from './printTable.ts';

const RUNS = 7;
const OPENING_LIMIT_MS = 100;
const KEY_LIMIT_MS = 50;

const ROW = '[data-testid^=payable-]';
/** The debt that is paid in part: the last one that the amount reaches. */
const REACHED = `${ROW}[aria-checked=mixed]`;
const EACH_DEBT = 100;
/** More than all debts together, so that all of them are read. */
const TOO_MUCH = '99999999';
const AMOUNT = '150';

/** Times a payment of a patient with many debts. These bypass the upload queue, and are removed again. */
export const measureQuickPayment = async (page: Page, patientId: string): Promise<Line[]> => {
  const setDebts = async (added: number) => {
    const system = await dataSystemOf(page);
    await system.evaluate(
      ({ powersync }, [id, amount]) =>
        powersync.execute(
          `update ps_data__treatments set data = json_set(data, '$.amount', (data ->> 'amount') + ?)
          where data ->> 'patient_profile_id' = ?`,
          [amount, id],
        ),
      [patientId, added] as const,
    );
  };
  await setDebts(EACH_DEBT);
  try {
    await page.goto(`/patients/${patientId}/transactions`);
    const button = page.getByTestId('take-payment-button');
    await button.waitFor();
    await waitForRest(page);
    // If the patient has credit, a question about it comes first, whose answer opens the payment.
    const hasCredit = (await page.getByTestId('patient-credit-settle').count()) > 0;
    const control = hasCredit ? page.getByRole('button', { name: /^تخطّي الرصيد/ }) : button;
    const [openings, keys]: [number[], number[]] = [[], []];
    const amount = page.getByTestId('quick-payment-amount');
    for (let run = 0; run < RUNS; run++) {
      if (hasCredit) await button.click();
      openings.push(await measureOpening(page, { control, wanted: ROW }));
      await amount.fill(TOO_MUCH);
      await page.getByTestId('quick-payment-excess').waitFor();
      await amount.fill('');
      await page.getByTestId('quick-payment-excess').waitFor({ state: 'detached' });
      keys.push(await measureOpening(page, { control: amount, text: AMOUNT, wanted: REACHED }));
      await amount.fill('');
      await page.keyboard.press('Escape');
      await amount.waitFor({ state: 'detached' });
    }
    return [
      {
        name: 'the payment of a patient who owes for 200',
        unit: 'ms',
        limit: OPENING_LIMIT_MS,
        value: medianOf(openings),
      },
      { name: 'an amount shared out among them', unit: 'ms', limit: KEY_LIMIT_MS, value: medianOf(keys) },
    ];
  } finally {
    await setDebts(-EACH_DEBT);
  }
};
