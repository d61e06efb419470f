/*
 * Builds random money tasks that run against a device's local database through the application's
 * own queries and submit functions. A caller gets three runners, one that just adds treatments and
 * two that draw from different mixes. Each run picks a patient and a task, binds them to the
 * device's database and member in a desk, and returns a short label for the history. Tasks read
 * the current rows first, choose among them at random, and quietly do nothing when there is
 * nothing fitting to act on. Wallet and spending tasks come from two other makers, which share the
 * random source, the currencies and the amounts made here.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers';
import { getClosestCurrencyRate } from '../../apps/clinic/src/records/money/rates/currencyRates';
import { createBuildPayableTreatmentsQuery } from '../../apps/clinic/src/records/payments/credit/createBuildPayableTreatmentsQuery';
import { getPatientBalanceByCurrency } from '../../apps/clinic/src/records/payments/credit/patientBalance';
import { settleCreditAcrossTreatments } from '../../apps/clinic/src/records/payments/credit/settleCreditAcrossTreatments';
import { submitCreditSettlement } from '../../apps/clinic/src/records/payments/credit/submitCreditSettlement';
import { convertOverpaymentsToCredit } from '../../apps/clinic/src/records/payments/overpayment/convertOverpayments';
import {
  deleteTreatmentAndCreditPayments,
  deleteTreatmentWithPayments,
} from '../../apps/clinic/src/records/payments/overpayment/deleteTreatment';
import { deleteTransaction } from '../../apps/clinic/src/records/payments/payment/deleteTransaction';
import { paymentChanges, toPaymentRecord } from '../../apps/clinic/src/records/payments/payment/paymentRecord';
import { submitPatientTransaction } from '../../apps/clinic/src/records/payments/payment/submitPatientTransaction';
import {
  creditDepositOf,
  NO_PAYABLES,
  type QuickPaymentValues,
  validateQuickPayment,
} from '../../apps/clinic/src/records/payments/quickPayment/quickPaymentForm';
import {
  type PayableRow,
  quickPaymentItems,
} from '../../apps/clinic/src/records/payments/quickPayment/quickPaymentItems';
import { submitQuickPayment } from '../../apps/clinic/src/records/payments/quickPayment/submitQuickPayment';
import { submitDiscount } from '../../apps/clinic/src/records/treatments/discount/submitDiscount';
import { submitTreatment } from '../../apps/clinic/src/records/treatments/submitTreatment';
import type { Random } from '../../apps/server/src/sampleClinics/random.ts';
import type { Device } from './makeDevice';
import { makeSpendingWork } from './makeSpendingWork';
import { makeWalletWork } from './makeWalletWork';

type Db = Kysely<ClinicDatabase>;
/**
 * Who acts, in which database and for which patient. It is put together anew for each run, so a
 * task should not keep it for later.
 */
type Desk = { db: Db; memberId: string; patientId: string };

/** The price of a usual treatment in each currency. */
const PRICES = { USD: 100, EUR: 90, SYP_adjusted2026: 12_000 } as const;
/**
 * Object.keys is typed as plain strings, hence the cast. Adding a currency to PRICES brings it
 * into the random choices here, and the rate lookups then need a rate for it to and from the
 * others.
 */
export const CURRENCIES = Object.keys(PRICES) as (keyof typeof PRICES)[];

/** Whether an error is a sentence for the user, who then does something else. */
const isForPeople = (error: unknown) => error instanceof Error && /[\u0621-\u064a]{3}/.test(error.message);

/**
 * Each list of ids needs at least one entry, since the tasks pick from it without looking at its
 * length.
 */
type Clinic = {
  organizationId: string;
  patientIds: readonly string[];
  labIds: readonly string[];
  /** The members who treat the patients. */
  doctorIds: readonly string[];
};

/** Does at random what a clinic does with money, through the application's own rules and writers. */
export const makeMoneyWork = (random: Random, { organizationId, patientIds, ...clinic }: Clinic) => {
  /** A random amount, up to half as much again as the given one. Its odd cents never divide evenly. */
  const someOf = (amount: number) => random.whole(Math.ceil(amount * 10), Math.ceil(amount * 150)) / 100;
  /** A random wallet, maybe one that a colleague deletes meanwhile. */
  const anyWallet = async ({ db }: Desk) => {
    // Sorting by id makes the choice depend on the rows and the random draw, not on the order in
    // which the database happens to return them. The other reads that feed a pick sort for the
    // same reason.
    const wallets = await db.selectFrom('wallets').select('id').orderBy('id').execute();
    // The null stands for no added wallet and also keeps the list from being empty in a clinic
    // without wallets.
    return random.pick([null, ...wallets.map(({ id }) => id)]);
  };

  // Looks up the rate for the present moment. A missing rate throws a message without Arabic
  // letters, so the runner passes it on instead of taking it for a refusal meant for the user.
  const rateBetween = async (db: Db, fromCurrency: string, toCurrency: string): Promise<number> => {
    const rate = await getClosestCurrencyRate(db, { organizationId, paidAt: new Date(), fromCurrency, toCurrency });
    if (!rate) throw new Error(`No rate from ${fromCurrency} to ${toCurrency}`);
    return rate.buy_rate;
  };
  const payablesOf = ({ db, patientId }: Desk) =>
    createBuildPayableTreatmentsQuery(organizationId, null, patientId)(db, 'sqlite3', dbHelpers).execute();
  const treatmentsOf = ({ db, patientId }: Desk) =>
    db.selectFrom('treatments').selectAll().where('patient_profile_id', '=', patientId).orderBy('id').execute();
  // Gives undefined for a patient without treatments, so callers have to check before they use the
  // result.
  const anyTreatment = async (desk: Desk) => {
    const treatments = await treatmentsOf(desk);
    return treatments.length > 0 ? random.pick(treatments) : undefined;
  };
  // Takes in whatever transaction carries the patient's id, apart from the clinic's expenses, so
  // the result is not limited to one kind of payment.
  const anyPayment = async ({ db, patientId }: Desk) => {
    const payments = await db
      .selectFrom('transactions')
      .selectAll()
      .where('patient_profile_id', '=', patientId)
      .where('kind', '!=', 'paid_by_organization_as_expense')
      .orderBy('id')
      .execute();
    return payments.length > 0 ? random.pick(payments) : undefined;
  };

  // Splits an amount over the given rows with the quick payment form's own calculation. Rates run
  // from the currency paid to that of the row: paying in EUR loads EUR to USD, EUR to EUR and EUR
  // to SYP_adjusted2026.
  const shareOut = async ({ db }: Desk, rows: readonly PayableRow[], currency: string, amount: number) => {
    const rates = new Map<string, number>();
    // The rates are loaded beforehand because factorOf must answer at once and cannot wait for a
    // query.
    for (const other of CURRENCIES) rates.set(other, await rateBetween(db, currency, other));
    const { items } = quickPaymentItems({
      amount,
      currency,
      defaultCurrency: 'USD',
      rows,
      factorOf: (other) => rates.get(other) ?? null,
      canPay: () => true,
      unticked: new Set(),
    });
    return items;
  };

  const scene = {
    random,
    organizationId,
    currencies: CURRENCIES,
    // For USD this gives about 10.00 to 150.00. A currency without a price, such as the empty
    // string that stands in for a missing one, counts as 1 and gives about 0.10 to 1.50.
    amountIn: (currency: string) => someOf(PRICES[currency as keyof typeof PRICES] ?? 1),
  };
  const walletWork = makeWalletWork(scene);
  // What is left in clinic after the destructuring above is the labs and the doctors, which the
  // spending tasks need.
  const { orderWork, spendingWork } = makeSpendingWork({ ...scene, ...clinic, anyWallet, anyTreatment, shareOut });

  const treat = async (desk: Desk) => {
    const { db, patientId } = desk;
    const currency = random.pick(CURRENCIES);
    const values = {
      amount: someOf(PRICES[currency]),
      currency,
      assigned_organization_member_id: random.pick(clinic.doctorIds),
      assigned_organization_member_profit_share: random.pick([0.4, 1, null]),
      assigned_organization_member_expense_share: random.pick([0.5, null]),
    };
    await submitTreatment(db, { values, patientId, initialLabelIds: [], initialToothIds: [] });
    // The lab order goes to a random treatment of this patient, which need not be the one just
    // added.
    await orderWork(desk);
  };

  /** Changes a price only as long as nothing was paid, as the form does. */
  const reprice = async (desk: Desk) => {
    const { db, patientId } = desk;
    const treatment = await anyTreatment(desk);
    // Kysely sends nothing until the query is executed, so it can be built before the treatment is
    // known to exist. The check below tests the treatment first and then runs the query.
    const payment = db
      .selectFrom('transactions')
      .select('id')
      .where('treatment_id', '=', treatment?.id ?? null);
    if (!treatment || (await payment.executeTakeFirst())) return;
    const currency = random.pick(CURRENCIES);
    // The id makes this a change to the chosen treatment, where treat leaves it out to add one.
    const values = { id: treatment.id, amount: someOf(PRICES[currency]), currency };
    await submitTreatment(db, { values, patientId, initialLabelIds: [], initialToothIds: [] });
  };

  const pay = async (desk: Desk) => {
    const { patientId, memberId, db } = desk;
    const currency = random.pick(CURRENCIES);
    // Half as much again as the usual price goes in, so USD gives about 15.00 to 225.00. That can
    // exceed what the patient owes and leave an excess, which is added to the balance in about
    // half of the cases.
    const amount = someOf(PRICES[currency] * 1.5);
    const items = await shareOut(desk, await payablesOf(desk), currency, amount);
    const values: QuickPaymentValues = {
      organizationId,
      patient_profile_id: patientId,
      amount,
      currency,
      treatments: NO_PAYABLES,
      treatmentAmountsById: items,
      addExcessToBalance: random.chance(0.5),
    };
    // A key in the result is an objection of the form to these values. The payment is then
    // dropped, as a user could not have sent it.
    if (Object.keys(validateQuickPayment(values)).length > 0) return;
    await submitQuickPayment(db, {
      treatmentAmountsById: items,
      notes: null,
      patientId,
      createdByMemberId: memberId,
      creditDeposit: creditDepositOf(values),
      walletKey: await anyWallet(desk),
    });
  };

  // Pays towards one treatment without looking at what is still owed or in which currency it is
  // priced. This can overpay a treatment, which gives convert something to work on.
  const payOne = async (desk: Desk) => {
    const treatment = await anyTreatment(desk);
    if (!treatment) return;
    const currency = random.pick(CURRENCIES);
    await submitPatientTransaction(desk.db, {
      values: {
        amount: someOf(PRICES[currency]),
        currency,
        treatment_id: treatment.id,
        paid_at: new Date().toISOString(),
        wallet_key: await anyWallet(desk),
      },
      patientId: desk.patientId,
      organizationId,
      defaultCurrency: 'USD',
      createdByMemberId: desk.memberId,
    });
  };

  // Opens a payment as the form would, changes one thing about it and submits what paymentChanges
  // makes of the new and the opened record.
  const correct = async (desk: Desk) => {
    const payment = await anyPayment(desk);
    if (!payment) return;
    const other_currency_amounts = await desk.db
      .selectFrom('transaction_other_currency_amounts')
      .select(['currency', 'amount'])
      .where('transaction_id', '=', payment.id)
      .execute();
    const opened = toPaymentRecord({ ...payment, other_currency_amounts });
    // Another treatment is offered only to a payment that already belongs to one. Otherwise the
    // last choice below is a mere note, so this task does not tie a payment without a treatment to
    // one.
    const treatment = payment.treatment_id ? await anyTreatment(desk) : undefined;
    // All the choices are worked out before one is picked, so the wallet query and the random
    // draws happen whichever wins. An amount of 80 may become anything from about 8.00 to 120.00.
    const correction = random.pick([
      { notes: 'تصحيح' },
      { amount: someOf(Number(opened.amount)) },
      { currency: random.pick(CURRENCIES) },
      { wallet_key: await anyWallet(desk) },
      treatment ? { treatment_id: treatment.id } : { notes: 'رصيد' },
    ]);
    await submitPatientTransaction(desk.db, {
      values: paymentChanges({ ...opened, ...correction }, opened),
      patientId: desk.patientId,
      organizationId,
      defaultCurrency: 'USD',
    });
  };

  const takeBack = async (desk: Desk) => {
    const payment = await anyPayment(desk);
    if (payment) await deleteTransaction(desk.db, { transactionId: payment.id, isCreditKnown: true });
  };

  const deleteWithPayments = async (desk: Desk) => {
    const treatment = await anyTreatment(desk);
    if (treatment) await deleteTreatmentWithPayments(desk.db, { treatmentId: treatment.id });
  };

  const creditDetails = ({ patientId, memberId }: Desk) => ({
    patientProfileId: patientId,
    organizationId,
    createdByMemberId: memberId,
  });

  const deleteAndCredit = async (desk: Desk) => {
    // The treatment is settled on before its spending is looked up, and a treatment with such
    // spending is left alone.
    const treatment = await anyTreatment(desk);
    // What the clinic itself has spent on the treatment would be deleted too.
    const spent = desk.db
      .selectFrom('transactions')
      .select('id')
      .where('treatment_id', '=', treatment?.id ?? null)
      .where('kind', 'in', [...ORG_EXPENSE_KINDS, ...MEMBER_PAYMENT_KINDS]);
    if (!treatment || (await spent.executeTakeFirst())) return;
    const named = { treatmentId: treatment.id, treatmentLabel: 'تاج' };
    await deleteTreatmentAndCreditPayments(desk.db, { ...creditDetails(desk), ...named });
  };

  const convert = async (desk: Desk) => {
    // Hands over all the patient's treatments, overpaid or not, and leaves it to the conversion to
    // find the excess.
    const treatments = (await treatmentsOf(desk)).map(({ id }) => ({ treatmentId: id, treatmentLabel: 'حشوة' }));
    await convertOverpaymentsToCredit(desk.db, { ...creditDetails(desk), treatments });
  };

  const settle = async (desk: Desk) => {
    const { db, patientId, memberId } = desk;
    const rates = new Map<string, number>();
    for (const one of CURRENCIES) {
      // The order within the key matters, as USD/EUR and EUR/USD are separate rates. Three
      // currencies make nine lookups, same-currency pairs included, and all must be there before
      // the synchronous factor below is called.
      for (const other of CURRENCIES) rates.set(`${one}/${other}`, await rateBetween(db, one, other));
    }
    const payables = await payablesOf(desk);
    const { allocations } = settleCreditAcrossTreatments({
      balancesByCurrency: await getPatientBalanceByCurrency(db, { patientProfileId: patientId }),
      treatments: payables.map(({ id, currency, remaining_amount }) => ({
        id,
        currency: currency ?? 'USD',
        remaining_amount,
      })),
      factor: (one, other) => rates.get(`${one}/${other}`) ?? null,
    });
    await submitCreditSettlement(db, { allocations, patientId, createdByMemberId: memberId });
  };

  const discount = async (desk: Desk) => {
    const treatment = await anyTreatment(desk);
    // Skips a price of zero as well as a missing one, since neither can be lowered.
    if (!treatment?.amount) return;
    const { id, amount, currency } = treatment;
    // Halves the price and rounds down to whole cents: 33.33 times 50 is 1666.5, which becomes
    // 1666 and then 16.66. A price of 0.01 ends at 0, and the check above then passes over that
    // treatment.
    const lowered = { id, name: 'حشوة', amountBefore: amount, amountAfter: Math.floor(amount * 50) / 100 };
    await submitDiscount(desk.db, {
      treatments: [lowered],
      currency: currency ?? '',
      canEditFinancials: () => true,
    });
  };

  // Turns a list of tasks into a function that does one of them on a device. A task that stands in
  // the list more often is picked more often.
  const work = (tasks: readonly ((desk: Desk) => Promise<void>)[]) => async (device: Device) => {
    // The database is asked for at each run because a device that was closed and opened again
    // holds a new one.
    const desk = { db: device.db(), memberId: device.member.memberId, patientId: random.pick(patientIds) };
    const task = random.pick(tasks);
    try {
      await task(desk);
    } catch (error) {
      // Three Arabic letters in a row mark a refusal written for the user, which counts as a
      // normal outcome. Anything else goes on to the caller.
      if (!isForPeople(error)) throw error;
    }
    // The label comes back even if the task found nothing to do or was refused. It uses the last
    // character of the device's name and the name of the task's constant, so pay on a device
    // called "desk2" reads "2: pay". Renaming a task changes the history.
    return `${device.name.slice(-1)}: ${task.name}`;
  };
  // With the ten wallet and seven spending entries, atTheDesk holds 30 entries, three of which are
  // pay.
  return {
    treat: work([treat]),
    /** Money comes in, is corrected and given back. */
    atTheDesk: work([
      treat,
      reprice,
      reprice,
      pay,
      pay,
      pay,
      payOne,
      correct,
      correct,
      takeBack,
      deleteWithPayments,
      settle,
      convert,
      ...walletWork,
      ...spendingWork,
    ]),
    /** What came in is only counted for something else. */
    inTheBooks: work([treat, reprice, discount, discount, convert, convert, settle, settle, deleteAndCredit]),
  };
};
