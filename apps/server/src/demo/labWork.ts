/*
 * Adds the lab item of a treatment and returns what is needed to bill it. Its status and its dates
 * come from one stage number, so they agree with each other. The counter of unfinished work lives
 * as long as the returned function, so one function should serve all treatments of a draft.
 */
import type { Draft } from './draft.ts';
import type { Treatment } from './treatments.ts';

export type LabWork = {
  itemId: string;
  labId: string;
  /** In US dollars; `quoted` is what it cost before the lab lowered its bill. */
  amount: number;
  quoted: number;
  completedAt?: string;
  paidAt?: string;
};

const UNFINISHED = ['to_be_sent_to_lab', 'sent_to_lab', 'received_by_lab', 'under_work_by_lab'] as const;
/**
 * In minutes.
 */
const DAY = 24 * 60;

/** Gives the function that sends a treatment's work to its lab; what isn't finished stands at every stage in turn. */
export const makeLabWork = ({ add, calendar, random }: Draft) => {
  let unfinished = 0;
  return ({ id, service, units, visits, isDone }: Treatment): LabWork | undefined => {
    const { lab, labWork } = service;
    const [impressionTakenAt] = visits;
    if (!lab || !labWork || !impressionTakenAt) return undefined;
    // Finished work gets stage 4, past the end of the list, which makes its status completed.
    // Unfinished work gets 0, 1, 2, 3 and then 0 again.
    const stage = isDone ? UNFINISHED.length : unfinished++ % UNFINISHED.length;
    // At stage 2 the item was sent after 90 minutes and received after a day, but its completed_at
    // stays null.
    const reached = (wanted: number, minutes: number) =>
      stage >= wanted ? calendar.after(impressionTakenAt, minutes) : null;
    const amount = lab.price * units;
    const completedAt = reached(4, 4 * DAY);
    const itemId = add('lab_work_items', {
      lab_id: labWork.labId,
      lab_service_id: labWork.labServiceId,
      treatment_id: id,
      name: lab.service,
      notes: random.chance(0.3) ? random.pick(['اللون A2', 'اللون A3، يُرجى الاستعجال', 'الطبعة مرفقة مع العضّة']) : null,
      status: UNFINISHED[stage] ?? 'completed',
      amount,
      currency: 'USD',
      sent_to_lab_at: reached(1, 90),
      received_by_lab_at: reached(2, DAY),
      completed_at: completedAt,
      created_at: impressionTakenAt,
      updated_at: completedAt ?? impressionTakenAt,
    });
    // About one finished item in 25 was quoted 15 dollars more than it costs now.
    const quoted = isDone && random.chance(0.04) ? amount + 15 : amount;
    return { itemId, labId: labWork.labId, amount, quoted, ...(completedAt && { completedAt }) };
  };
};
