/*
 * Zod checks for giving an operator a clinic or taking it away, all sharing one rule for the
 * reason.
 */
import { z } from 'zod';
import { organizationIdSchema, userIdSchema } from './accountForms.ts';
import { REASON_LENGTH } from './reasonLength.ts';

export const clinicAssignmentReasonSchema = z
  .string()
  .trim()
  .min(REASON_LENGTH.min, 'اكتب سبب التكليف')
  .max(REASON_LENGTH.max, 'السبب طويل جدًّا');

/** Makes an operator responsible for a clinic, or ends that. */
export const clinicAssignmentSchema = z.object({
  organizationId: organizationIdSchema,
  operatorId: userIdSchema,
  reason: clinicAssignmentReasonSchema,
});

/**
 * An untouched choice is an empty string and gets the message; that it is an ID is checked by
 * `clinicAssignmentSchema`.
 */
export const assignClinicFormSchema = z.object({
  operatorId: z.string().min(1, 'اختر مشرفًا'),
  reason: clinicAssignmentReasonSchema,
});
export const unassignClinicFormSchema = z.object({ reason: clinicAssignmentReasonSchema });
