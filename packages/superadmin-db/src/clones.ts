import { z } from 'zod';
import type { JobStatus } from './consoleJobs.ts';
import { REASON_LENGTH } from './reasonLength.ts';

/*
 * Disguised copies of clinics.
 */

export const MAX_CLONED_CLINICS = 5;
/** After so many days, a copy is deleted by itself. */
export const CLONE_LIFETIME_DAYS = 7;

export type ClonableOrganization = {
  id: string;
  name: string;
  /** For clinics of one name: whose it is, and where. */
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
  /** Of the stage, from 0 to 1. */
  progress: number | null;
  /** `clinic` is the source, when there were several. */
  accounts: { email: string; type: string; clinic?: string }[];
  /** An instant in ISO form: the copy goes by itself then. */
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
