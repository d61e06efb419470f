import { RULES_BY_KIND } from './rules';
import type { RuleKind, SchedulingContext, SlotCandidate } from './schedulingContext';

/** Short notes for the conflicts that make a doctor unavailable. The first one that applies is shown. */
const NOTES: readonly (readonly [RuleKind, string])[] = [
  ['doctor_blocked', 'غياب'],
  ['doctor_conflict', 'موعد آخر'],
  ['member_outside_hours', 'خارج الدوام'],
];

/** Why a doctor is not free at the time, in a word or two; nothing for one who is. */
export const doctorNoteAt = (candidate: SlotCandidate, context: SchedulingContext, doctorId: string) =>
  NOTES.find(([kind]) => RULES_BY_KIND[kind].run({ ...candidate, doctorId }, context))?.[1];
