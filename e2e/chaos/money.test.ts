/*
 * Lets two devices work on one clinic's money over a line that breaks, and checks that the sums
 * still add up. The first test does random work in rounds: settle, work amid troubles, mend,
 * settle, then examine the books on each device. The second is a fixed story of credit that is
 * spent on both devices while they are offline. In both, the line has to be mended before
 * `settle`, which waits until devices and server hold the same money rows.
 */
import { afterEach, expect, it } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import { chooseSeeds } from './chooseSeeds';
import { makeTroubles } from './makeTroubles';
import { openBadLine } from './openBadLine';
import { openMoneyClinic } from './openMoneyClinic';

const ROUNDS = 4;
const STEPS = 16;

/** The only refusal to expect: a colleague has changed or deleted the same thing meanwhile. */
const EXPECTED_REFUSAL = /في هذه الأثناء/;

/**
 * Filled in the order of opening and emptied from the end: devices first, then the line, then the
 * server they depend on.
 */
const closing: (() => Promise<unknown>)[] = [];
afterEach(async () => {
  for (const close of closing.splice(0).reverse()) await close();
});

/** Two people who may do everything, behind one line that breaks. */
const openClinic = async () => {
  const server = await startTestServer({ withoutRates: false });
  closing.push(server.stop);
  // The devices are given the address of this proxy, not that of the server, so cutting it takes
  // them offline while the test can still read the server directly.
  const line = await openBadLine(Number(new URL(server.url).port));
  closing.push(line.close);
  const clinic = await openMoneyClinic(server, line.url, { rana: ['owner'], salma: ['admin'] });
  closing.push(clinic.close);
  return { server, line, ...clinic };
};

it.each(chooseSeeds([1]))(
  'shows sums that match the payments after broken lines and clashing work (CHAOS_SEED=%i)',
  async (seed) => {
    const { server, line, clinic, devices, makeMoneyWork, settle } = await openClinic();
    // Imported only now, because `openDevices` sets the environment and resets the modules. A
    // static import would load application code before that.
    const { countCash, findMoneyGaps, findWalletGapsNow } = await import('./findMoneyGaps');
    const random = makeRandom(seed);
    const work = makeMoneyWork(random, clinic);
    // The history of the steps. It is the message of the checks below, so a failure shows what led
    // to it.
    const done: string[] = [];

    const troubles = [line.cut, ...makeTroubles({ random, line, server, devices })];

    await settle();
    // These treatments give the first round something to be paid. The round begins by settling, so
    // both devices know them before its work starts.
    for (let step = 0; step < 8; step++) await work.treat(random.pick(devices));
    for (let round = 0; round < ROUNDS; round++) {
      await settle();
      // Rounds 0 and 2 are work at the desk, rounds 1 and 3 work in the books. Only the latter
      // must leave the cash as it was.
      const isInTheBooks = round % 2 === 1;
      // Counted right after settling, when the first device has the same money rows as the server.
      const before = await countCash((devices[0] as (typeof devices)[number]).db(), clinic.organizationId);
      // Either the devices are offline for the whole round, or the line comes and goes.
      const isApart = random.chance(0.5);
      // This loop does not mend the line again in such a round; see the condition on `mend` below.
      if (isApart) line.cut();
      for (let step = 0; step < STEPS; step++) {
        const device = random.pick(devices);
        done.push(await (isInTheBooks ? work.inTheBooks : work.atTheDesk)(device));
        // The wallets add up at any time, not only once everything is synced.
        const gaps = step % 4 === 0 ? await findWalletGapsNow(device.db(), clinic.organizationId) : [];
        // Checked at steps 0, 4, 8 and 12, on the device that has just worked. At the other steps
        // the list is empty and this passes by itself.
        expect(gaps, done.join('\n')).toEqual([]);
        if (random.chance(0.15)) await random.pick(troubles)();
        if (!isApart && random.chance(0.2)) line.mend();
      }
      // Needed whatever the round did: on a cut line the uploads would never end, and `settle`
      // would fail.
      line.mend();
      await settle();
      for (const device of devices) {
        expect(await findMoneyGaps(device.db(), clinic.organizationId), done.join('\n')).toEqual([]);
        const refused = await device.all<{ message: string }>('select message from refused_changes');
        // Refusals may happen when work clashes, but one with another message means that the
        // server turned down work it should have taken.
        expect(refused.filter(({ message }) => !EXPECTED_REFUSAL.test(message))).toEqual([]);
      }
      const after = await countCash((devices[0] as (typeof devices)[number]).db(), clinic.organizationId);
      // Work in the books may change how payments are recorded, but the cash counted before and
      // after must be equal.
      if (isInTheBooks) expect(after, done.join('\n')).toEqual(before);
    }
  },
);

it('spends a patient’s credit once, though two people settle it while they are offline', async () => {
  const { server, line, clinic, devices, settle } = await openClinic();
  const { submitTreatment } = await import('../../apps/clinic/src/records/treatments/submitTreatment');
  const { deleteTransaction } = await import('../../apps/clinic/src/records/payments/payment/deleteTransaction');
  const { getPatientBalanceByCurrency } = await import('../../apps/clinic/src/records/payments/credit/patientBalance');
  const { submitCreditSettlement } = await import(
    '../../apps/clinic/src/records/payments/credit/submitCreditSettlement'
  );
  const { submitQuickPayment } = await import('../../apps/clinic/src/records/payments/quickPayment/submitQuickPayment');
  const [rana, salma] = devices as [(typeof devices)[number], (typeof devices)[number]];
  const [patientId = ''] = clinic.patientIds;
  const treat = () =>
    submitTreatment(rana.db(), {
      values: { amount: 100, currency: 'USD' },
      patientId,
      initialLabelIds: [],
      initialToothIds: [],
    });
  const deposit = (amount: number) =>
    submitQuickPayment(rana.db(), {
      treatmentAmountsById: [],
      notes: null,
      patientId,
      createdByMemberId: rana.member.memberId,
      creditDeposit: { amount, currency: 'USD' },
    });
  const spend = (device: typeof rana, treatmentId: string, amount: number) =>
    submitCreditSettlement(device.db(), {
      allocations: [
        {
          treatmentId,
          treatmentCurrency: 'USD',
          amountInTreatmentCurrency: amount,
          fundingCurrency: 'USD',
          amountInFundingCurrency: amount,
        },
      ],
      patientId,
      createdByMemberId: device.member.memberId,
    });
  /** What was paid out of credit for each treatment, and what is left of it, as everybody sees it. */
  const books = async () => {
    // Settles first, so it can only be called while the line is up.
    await settle();
    // Read from the server's own rows; the balances below are computed on each device from its
    // copy.
    const applied = server.services.rows.find('transactions', { kind: 'patient_credit_applied_to_treatment' });
    const balances = await Promise.all(
      devices.map((device) => getPatientBalanceByCurrency(device.db(), { patientProfileId: patientId })),
    );
    return { applied: applied.map(({ treatment_id, amount }) => [treatment_id, amount]), balances };
  };
  const refusals = async () =>
    (await Promise.all(devices.map((device) => device.all<{ message: string }>('select message from refused_changes'))))
      .flat()
      .map(({ message }) => message);

  await settle();
  await treat();
  await treat();
  // It does not matter which treatment becomes `crown`: both cost 100 USD and have nothing paid
  // yet.
  const [crown = '', bridge = ''] = (await rana.db().selectFrom('treatments').select('id').execute()).map(
    ({ id }) => id,
  );
  await deposit(60);
  // Both devices must know the treatments and the credit before the cut, or the second could not
  // spend it offline.
  await settle();
  line.cut();
  for (const device of devices) await spend(device, crown, 60);
  line.mend();
  // Both have paid 60 for the same treatment from a credit of 60. One payment remains, the balance
  // is 0 rather than -60, and nobody is told of a refusal.
  expect(await books()).toEqual({ applied: [[crown, 60]], balances: [{ USD: 0 }, { USD: 0 }] });
  expect(await refusals()).toEqual([]);

  const [row] = server.services.rows.find('transactions', { kind: 'patient_credit_applied_to_treatment' });
  // Deleting the payment gives the 60 back, and they are spent again below. The 10 deposited
  // afterwards are then the whole credit.
  await deleteTransaction(rana.db(), { transactionId: row?.id ?? '', isCreditKnown: true });
  await settle();
  await spend(rana, crown, 60);
  await deposit(10);
  await settle();
  line.cut();
  await spend(rana, crown, 10);
  await spend(salma, bridge, 10);
  line.mend();
  const { applied, balances } = await books();
  expect(balances).toEqual([{ USD: 0 }, { USD: 0 }]);
  // The 60 for the crown and one of the two payments of 10. Which of them wins is left open.
  expect(applied).toHaveLength(2);
  // A set, since the number of messages does not matter: there must be at least one, and none of
  // another kind.
  expect(new Set(await refusals())).toEqual(new Set([expect.stringContaining('استُخدم رصيد المريض')]));

  // Enough for both.
  await deposit(30);
  await settle();
  line.cut();
  await spend(rana, crown, 10);
  await spend(salma, bridge, 15);
  line.mend();
  // Two payments from before and two new ones make 4, and 30 - 10 - 15 leaves 5 on both devices.
  expect(await books()).toMatchObject({ applied: { length: 4 }, balances: [{ USD: 5 }, { USD: 5 }] });
});
