import type { Service } from './content/services.ts';
import type { Currency, Draft } from './draft.ts';
import type { Treatment } from './treatments.ts';

export type LabWork = {
  itemId: string;
  labId: string;
  currency: Currency;
  /** What is still owed of what it cost at first: some bills were lowered when they were paid. */
  due: number;
  completedAt?: string;
  /** When all of it was paid. */
  paidAt?: string;
};

const UNFINISHED = ['to_be_sent_to_lab', 'sent_to_lab', 'received_by_lab', 'under_work_by_lab'] as const;
const DAY = 24 * 60;
/** One in this many bills is too high at first, and lowered when it is paid. */
const LOWERED_EVERY = 25;

/** What a lab takes for so much of its work. */
export const labCost = (
  { country, price: priceOf }: Draft,
  { price, isBilledInCash }: NonNullable<Service['lab']>,
  units: number,
  at: string,
): { amount: number; currency: Currency } => {
  const currency = isBilledInCash ? country.cashOn(at) : country.currency;
  return { amount: priceOf(price * units, currency, at), currency };
};

/** Gives the function that sends a treatment's work to its lab; what isn't finished stands at every stage in turn. */
export const makeLabWork = (draft: Draft) => {
  const { add, calendar, random } = draft;
  let unfinished = 0;
  const finished = new Map<string, number>();
  return ({ id, service, units, visits, isDone }: Treatment): LabWork | undefined => {
    const { lab, labWork } = service;
    const [impressionTakenAt] = visits;
    if (!lab || !labWork || !impressionTakenAt) return undefined;
    const stage = isDone ? UNFINISHED.length : unfinished++ % UNFINISHED.length;
    const reached = (wanted: number, minutes: number) =>
      stage >= wanted ? calendar.after(impressionTakenAt, minutes) : null;
    const cost = labCost(draft, lab, units, impressionTakenAt);
    const completedAt = reached(4, 4 * DAY);
    const itemId = add('lab_work_items', {
      lab_id: labWork.labId,
      lab_service_id: labWork.labServiceId,
      treatment_id: id,
      name: lab.service,
      notes: random.chance(0.3) ? random.pick(['اللون A2', 'اللون A3، يُرجى الاستعجال', 'الطبعة مرفقة مع العضّة']) : null,
      status: UNFINISHED[stage] ?? 'completed',
      ...cost,
      sent_to_lab_at: reached(1, 90),
      received_by_lab_at: reached(2, DAY),
      completed_at: completedAt,
      created_at: impressionTakenAt,
      updated_at: completedAt ?? impressionTakenAt,
    });
    const { amount, currency } = cost;
    const { labId } = labWork;
    const count = (finished.get(labId) ?? 0) + (isDone ? 1 : 0);
    finished.set(labId, count);
    const due = isDone && count % LOWERED_EVERY === 1 ? Math.ceil(amount * 1.4) : amount;
    return { itemId, labId, currency, due, ...(completedAt && { completedAt }) };
  };
};
