import { z } from 'zod';
import type { JobStatus } from './consoleJobs.ts';
import { REASON_LENGTH } from './reasonLength.ts';

/*
 * Disguised copies of clinics.
 */

export const MAX_CLONED_CLINICS = 5;
/** A copy is deleted automatically after this time. */
export const CLONE_LIFETIME_DAYS = 7;

export type ClonableOrganization = {
  id: string;
  name: string;
  /** Owner and city are only given for clinics that share their name with others. */
  ownerName?: string;
  city?: string;
  patientCount: number;
  memberCount: number;
  sizeEstimateBytes: number;
};

export const CLONE_STAGES = ['reading', 'checking', 'accounts', 'writing', 'documents'] as const;
export type CloneStage = (typeof CLONE_STAGES)[number];

export type CloneJob = {
  status: JobStatus;
  stage: CloneStage | null;
  /** How much of the stage is done, from 0 to 1. */
  progress: number | null;
  /** `clinic` names the copied clinic, if there were several. */
  accounts: { email: string; type: string; clinic?: string }[];
  /** When the copy is deleted automatically, as an instant in ISO form. */
  expiresAt: string | null;
  error: string | null;
};

const reason = z.string().trim().min(REASON_LENGTH.min).max(REASON_LENGTH.max);

export const startCloneSchema = z.object({
  organizationIds: z
    .array(z.uuid())
    .min(1)
    .max(MAX_CLONED_CLINICS)
    .refine((ids) => new Set(ids).size === ids.length),
  reason,
});
export const cloneJobSchema = z.object({ jobId: z.uuid() });
export const cleanupCloneSchema = cloneJobSchema.extend({ reason });
export const clonableOrganizationsSchema = z.object({ search: z.string().max(200), limit: z.int().min(1).max(100) });
