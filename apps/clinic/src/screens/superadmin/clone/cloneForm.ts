/*
 * Validates the values of the clone form and sums up the chosen clinics; an empty choice sums to
 * zeros.
 */
import { type ClonableOrganization, MAX_CLONED_CLINICS } from '@quorvelane/superadmin-db/clones';
import { REASON_LENGTH } from '@quorvelane/superadmin-db/reasonLength';
import { z } from 'zod';
import { CLONE_COPY, selectedClinicsLabel } from './cloneTexts';

const { empty, tooShort, tooLong } = CLONE_COPY.reason;

/**
 * z.custom without a check gives the clinics their type but examines nothing at run time. The
 * reason is trimmed before it is measured, so outer spaces don't count; a blank one fails both
 * minimums, and empty is reported first.
 */
export const cloneFormSchema = z.object({
  organizations: z
    .array(z.custom<ClonableOrganization>())
    .min(1, selectedClinicsLabel(0, String))
    .max(MAX_CLONED_CLINICS, CLONE_COPY.organizations.overCap),
  reason: z.string().trim().min(1, empty).min(REASON_LENGTH.min, tooShort).max(REASON_LENGTH.max, tooLong),
});
export type CloneFormValues = z.infer<typeof cloneFormSchema>;

export const CLONE_FORM_DEFAULTS: CloneFormValues = { organizations: [], reason: '' };

/** The totals of what will be copied. */
export const reviewTotals = (organizations: readonly ClonableOrganization[]) =>
  organizations.reduce(
    ({ patients, members, bytes }, { patientCount, memberCount, sizeEstimateBytes }) => ({
      patients: patients + patientCount,
      members: members + memberCount,
      bytes: bytes + sizeEstimateBytes,
    }),
    { patients: 0, members: 0, bytes: 0 },
  );
