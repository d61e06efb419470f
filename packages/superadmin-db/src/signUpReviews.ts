import { z } from 'zod';
import { banReasonSchema, optionalNoteSchema } from './bans.ts';
import type { GateDecision } from './signUpGate.ts';

/*
 * Reviews in which operators decide on new accounts that may not belong to a real clinic.
 */

export const REVIEW_STATUSES = ['pending', 'banned', 'cleared'] as const;
export type ReviewStatus = (typeof REVIEW_STATUSES)[number];

export const RISK_BANDS = ['high', 'elevated', 'low'] as const;
export type RiskBand = (typeof RISK_BANDS)[number];

/**
 * When an account was scored: half an hour after it was opened, once its clinic was, after 6 hours, after 48, or in one
 * of the later rounds (`sweep`). `manual` is for scores that an operator asked for.
 */
export const SCORING_TRIGGERS = ['t1', 't1b', 't2', 't3', 'sweep', 'manual'] as const;
export type ScoringTrigger = (typeof SCORING_TRIGGERS)[number];

export type SignupReviewRow = {
  id: string;
  userId: string;
  email: string | null;
  organizationName: string | null;
  band: RiskBand;
  /** Sums up the evidence in one line. */
  headline: string | null;
};

/** One piece of evidence. */
export type ReviewSignal = {
  id: string;
  /** What it adds to the score; less than 0 speaks for a real clinic. */
  logOdds: number;
  /** What was observed, for the operator. */
  evidence: string;
  /** `sampleWithheld`: the evidence includes names of patients, which are only shown on request. */
  detail?: { sampleWithheld?: boolean };
};

export type SiblingAccount = { userId: string; organizationName: string | null; email: string | null };

export type SignupReviewCard = SignupReviewRow & {
  status: ReviewStatus;
  phone: string | null;
  signedUpAt: Date;
  scoredAt: Date;
  trigger: ScoringTrigger;
  gateDecision: GateDecision | null;
  signals: ReviewSignal[];
  /** Accounts with the same mailbox, network or browser as this one. They may just be colleagues. */
  siblings: SiblingAccount[];
};

type Failure = { userId: string; message: string };
export type ClearedReviews = { cleared: string[]; failed: Failure[] };
export type BannedFromReview = { banned: string[]; failed: Failure[] };

const userIds = z.array(z.uuid()).min(1).max(50);

export const reviewedUserSchema = z.object({ userId: z.uuid() });
export const listReviewsSchema = z.object({ status: z.enum(REVIEW_STATUSES) });
export const clearReviewsSchema = z.object({ userIds, note: optionalNoteSchema });
export const banFromReviewSchema = z.object({ userIds, reason: banReasonSchema, note: optionalNoteSchema });
