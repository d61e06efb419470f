import { z } from 'zod';
import { reasonSchema } from './accountForms.ts';
import type { JobProgress, JobStatus } from './consoleJobs.ts';
import { REASON_LENGTH } from './reasonLength.ts';

/*
 * Sets of made-up clinics and accounts with which the reviewers of the app stores try a new version.
 */

/** In the order in which they are shown and sent. */
export const APP_REVIEW_MARKETS = ['ae', 'sa', 'eg'] as const;
export const APP_REVIEW_STORES = ['ios', 'android'] as const;
export const APP_REVIEW_MAX_SLOTS = 5;
export const APP_REVIEW_DEFAULT_SLOTS = 3;

export const appReviewMarketSchema = z.enum(APP_REVIEW_MARKETS);
export const appReviewStoreSchema = z.enum(APP_REVIEW_STORES);
export type AppReviewMarket = z.infer<typeof appReviewMarketSchema>;
export type AppReviewStore = z.infer<typeof appReviewStoreSchema>;

export type AppReviewSetStatus = JobStatus;

export type AppReviewClinic = {
  id: string;
  key: string;
  name: string;
  city: string;
  market: AppReviewMarket;
  currency: string;
  purpose: string;
  exists: boolean;
  /** An ISO date and time, if the clinic will be deleted with the account of its owner. */
  deletionScheduledFor: string | null;
};

/** An account's place in one clinic of its slot. */
export type AppReviewMembership = { clinicKey: string; clinicName: string; roles: string[] };

export type AppReviewPersona = {
  key: string;
  name: string;
  email: string;
  /** What the account lets a reviewer see, in English. */
  shows: string;
  memberships: AppReviewMembership[];
  exists: boolean;
  lastSignInAt: string | null;
};

/** One complete copy of the clinics and accounts. All accounts of a slot have the same password. */
export type AppReviewSlot = { slot: number; organizations: AppReviewClinic[]; personas: AppReviewPersona[] };

export type AppReviewSet = {
  id: string;
  tag: string;
  label: string;
  store: AppReviewStore;
  status: AppReviewSetStatus;
  /** Whether the server seems to have stopped working on it. */
  stale: boolean;
  revokedAt: string | null;
  error: string | null;
  progress: JobProgress | null;
  markets: AppReviewMarket[];
  createdAt: string;
  requestedBy: string | null;
  seed: string;
  /** A date: 2026-12-28. */
  anchorDate: string;
  specVersion: number;
  slotCount: number;
  slots: AppReviewSlot[];
};

/** What one slot will hold. */
export type AppReviewPreview = {
  totals: { patients: number; appointments: number };
  organizations: {
    key: string;
    name: string;
    city: string;
    market: AppReviewMarket;
    patientCount: number;
    locale: string;
    currency: string;
    timezone: string;
  }[];
  personas: Pick<AppReviewPersona, 'key' | 'name' | 'memberships'>[];
  seed: string;
  anchorDate: string;
};

/** The only answer that contains the passwords. */
export type CreatedAppReviewSet = { setId: string; slots: { slot: number; password: string }[] };

export type RotatedAppReviewPassword = {
  password: string;
  /** Addresses of accounts that kept their old password, and of accounts that are gone. */
  failed: string[];
  missing: string[];
};

const SEED_TOO_LONG = 'البذرة طويلة جداً';
const SEED_LETTERS = 'البذرة أحرف لاتينية وأرقام فقط';
const NO_MARKET = 'اختر سوقاً واحداً على الأقل';

const seed = z
  .string()
  .trim()
  .min(1, 'البذرة مطلوبة')
  .max(64, SEED_TOO_LONG)
  .regex(/^[A-Za-z0-9._-]+$/, SEED_LETTERS);
const WRONG_DATE = 'تاريخ غير صالح';
/** Not before 2000: long ago, time zones differed by odd seconds, which made-up appointments don't support. */
const anchorDate = z.iso.date(WRONG_DATE).refine((date) => date >= '2000', WRONG_DATE);
const markets = z
  .array(appReviewMarketSchema)
  .min(1, NO_MARKET)
  .refine((codes) => new Set(codes).size === codes.length, 'سوق مكرّر')
  .default([...APP_REVIEW_MARKETS]);
const setId = z.uuid();
const slot = z.int().min(1).max(APP_REVIEW_MAX_SLOTS);

export const previewAppReviewSetSchema = z.object({
  markets,
  seed: seed.optional(),
  anchorDate: anchorDate.optional(),
});
export const createAppReviewSetSchema = previewAppReviewSetSchema.extend({
  label: z.string().trim().min(2, 'الاسم قصير جداً').max(80, 'الاسم طويل جداً'),
  store: appReviewStoreSchema,
  slotCount: slot.default(APP_REVIEW_DEFAULT_SLOTS),
  reason: reasonSchema,
});
export const appReviewSetIdSchema = z.object({ setId });
export const rotateAppReviewPasswordSchema = z.object({ setId, slot, reason: reasonSchema });
export const revokeAppReviewSetSchema = z.object({
  setId,
  reason: z.string().trim().min(REASON_LENGTH.min, 'اذكر السبب').max(REASON_LENGTH.max),
});

/** The number of slots as the form holds it. */
export const SLOT_COUNT_OPTIONS = Array.from({ length: APP_REVIEW_MAX_SLOTS }, (_, index) => String(index + 1));

/** A date without a time, of any library that writes it as "2026-12-28". */
type CalendarDate = { toString: () => string };

/** What an operator fills in for a new set. */
export const appReviewFormSchema = z.object({
  label: z.string().trim().min(2, 'اكتب اسماً للمجموعة، مثل رقم الإصدار').max(80, 'الاسم طويل جداً'),
  store: appReviewStoreSchema,
  slotCount: z.enum(SLOT_COUNT_OPTIONS, 'اختر عدد النسخ'),
  markets: z.array(appReviewMarketSchema).min(1, NO_MARKET),
  seed: z
    .string()
    .trim()
    .max(64, SEED_TOO_LONG)
    .regex(/^[A-Za-z0-9._-]*$/, SEED_LETTERS),
  anchorDate: z.custom<CalendarDate | null>(
    (value) => value === null || anchorDate.safeParse(String(value)).success,
    'تاريخ غير صحيح',
  ),
  reason: z.string().trim().max(500, 'السبب طويل جداً'),
});
export type AppReviewFormValues = z.infer<typeof appReviewFormSchema>;

export const appReviewFormDefaults = (): AppReviewFormValues => ({
  label: '',
  store: 'ios',
  slotCount: String(APP_REVIEW_DEFAULT_SLOTS),
  markets: [...APP_REVIEW_MARKETS],
  seed: '',
  anchorDate: null,
  reason: '',
});

/** The request for a preview while the form is being filled in, without a seed that the server would refuse. */
export const toPreviewAppReviewSetInput = (
  values: Pick<AppReviewFormValues, 'markets' | 'seed' | 'anchorDate'>,
): z.infer<typeof previewAppReviewSetSchema> => {
  const { data: givenSeed } = seed.safeParse(values.seed);
  return {
    markets: APP_REVIEW_MARKETS.filter((market) => values.markets.includes(market)),
    ...(givenSeed && { seed: givenSeed }),
    ...(values.anchorDate && { anchorDate: values.anchorDate.toString() }),
  };
};

export const toCreateAppReviewSetInput = (values: AppReviewFormValues): z.infer<typeof createAppReviewSetSchema> => {
  const { label, store, slotCount, reason } = values;
  return {
    ...toPreviewAppReviewSetInput(values),
    label: label.trim(),
    store,
    slotCount: Number(slotCount),
    ...(reason.trim() && { reason: reason.trim() }),
  };
};
