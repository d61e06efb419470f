/*
 * Turns a failed invitation request into one message and, where it is known, the field to correct.
 * The first source that has an answer wins: the reason named by the server, then a message meant
 * for the user, then the error code or the broken permission rules, and at last a general sentence
 * for the operation. The order of the checks is therefore part of the behaviour.
 */
import { type InviteRefusalReason, inviteRefusalReasonOf } from '@quorvelane/domain/teamPolicies';
import { TRPCClientError } from '@trpc/client';
import { userMessageOf } from '#/library/explainFailure';
import type { ReaderGender } from '#/library/user/gendered';
import { type EditRefusalContext, explainEditRefusal } from './explainEditRefusal';
import { inviteErrorCopy } from './inviteErrorCopy';
import { GENERIC_SAVE_ERROR_AR, translateMutationError } from './translateMutationError';

export type TranslatedInviteError = {
  message: string;
  /** The form field under which the message is shown. */
  field?: 'email' | 'phone';
};

/**
 * Reasons that don't point to a single field, such as `expired` or `missing_contact`, are absent,
 * and their message comes without one.
 */
const FIELD_OF_REASON: Readonly<Partial<Record<InviteRefusalReason, 'email' | 'phone'>>> = {
  invalid_email: 'email',
  invalid_phone: 'phone',
  email_already_set: 'email',
  phone_already_set: 'phone',
  member_email: 'email',
  member_phone: 'phone',
  member_disabled_email: 'email',
  member_disabled_phone: 'phone',
  member_unavailable_email: 'email',
  member_unavailable_phone: 'phone',
};

/** Says why an invitation could not be created or changed, and which field has to be corrected. */
export const translateInviteMutationError = (
  error: unknown,
  operation: 'create' | 'edit',
  gender: ReaderGender,
  context?: EditRefusalContext,
): TranslatedInviteError => {
  const copy = inviteErrorCopy(gender);
  const isAnswer = error instanceof TRPCClientError;
  const reason = isAnswer ? inviteRefusalReasonOf(error) : null;
  if (reason) {
    const field = FIELD_OF_REASON[reason];
    return { message: copy[reason], ...(field && { field }) };
  }
  const ownMessage = userMessageOf(error);
  if (ownMessage) return { message: ownMessage };
  const code = isAnswer ? error.data?.code : undefined;
  if (code === 'CONFLICT') return { message: copy.duplicateContact };
  if (code === 'UNPROCESSABLE_CONTENT') return { message: copy.invalidPhone, field: 'phone' };
  if (code === 'NOT_FOUND') return { message: copy.notFound };
  if (code === 'FORBIDDEN') {
    if (operation === 'create') return { message: copy.forbidden };
    return { message: copy[context ? explainEditRefusal(context) : 'editForbidden'] };
  }
  // Comes before the check for `BAD_REQUEST`, because an answer with that code may list broken
  // permission rules, which say more than `badInput`. The generic sentence means that nothing
  // specific was found, so the search goes on.
  const text = translateMutationError(error);
  if (text !== GENERIC_SAVE_ERROR_AR) return { message: text };
  if (code === 'BAD_REQUEST') return { message: copy.badInput };
  return { message: operation === 'create' ? copy.createFailed : copy.editFailed };
};
