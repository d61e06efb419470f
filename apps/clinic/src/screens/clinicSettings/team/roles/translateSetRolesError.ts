/*
 * Turns a failed role change into an Arabic message, going from the most specific cause to the
 * least. A reason named by the server comes first, then a lost connection, and what remains goes
 * to the translator shared with the permissions form. The reason texts are also used by the role
 * picker and by the checks made before saving.
 */
import type { RoleChangeReason } from '@quorvelane/domain/teamPolicies';
import { TRPCClientError } from '@trpc/client';
import { isUnanswered } from '#/library/api/isUnanswered';
import { isTrulyOffline$ } from '#/library/session/offline';
import { translateMutationError } from '../refusals/translateMutationError';

/** Why a single role, or any role, can't be assigned. */
export const ROLE_CHANGE_REASON_AR: Readonly<Record<RoleChangeReason, string>> = {
  CANNOT_EDIT_OWN_ROLES: 'لا يمكنك تعديل دورك الخاص.',
  CANNOT_DEMOTE_EXISTING_OWNER:
    'لا يمكن تعديل دور المالك. تواصل مع فريق الدّعم الفنّي إذا كنت تحتاج إجراء تعديلات على المالكين.',
  TEAM_MEMBERS_READ_REQUIRED: 'ليس لديك صلاحية الاطلاع على بيانات أعضاء الفريق.',
  TEAM_MEMBER_PERMISSIONS_READ_REQUIRED: 'ليس لديك صلاحية الاطلاع على صلاحيات أعضاء الفريق، فلا يمكن تعديل الأدوار.',
  TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED: 'ليس لديك صلاحية تعديل أدوار أعضاء الفريق.',
  WRITER_LACKS_TARGET_PERMISSIONS: 'لا يمكن إسناد هذا الدور لأنه يمنح المستخدم صلاحيات لا تملكها أنت.',
  DOCTOR_ROLE_REQUIRED: 'لا يمكن إزالة دور الطبيب من عضو هو طبيب.',
  DOCTOR_CANNOT_BE_ASSISTANT: 'لا يمكن إسناد دور المساعد لطبيب.',
  ASSISTANT_CANNOT_BE_DOCTOR: 'لا يمكن إسناد دور الطبيب لمساعد.',
  OWNER_ROLE_REQUIRED: 'لا يمكن إزالة دور المالك.',
};

export const MEMBER_INACTIVE = 'لا يمكن تعديل دور عضو معطَّل.';
export const NO_CONNECTION = 'يلزم الاتصال بالإنترنت لتعديل دور العضو. حاول مرة أخرى عند عودة الاتصال.';

/**
 * Adds a reason that only a server answer is looked up for; it is not among the keys of the record
 * above.
 */
const answers: Readonly<Record<string, string>> = { ...ROLE_CHANGE_REASON_AR, MEMBER_INACTIVE };

/** Says why the server did not change a member's roles. */
export const translateSetRolesError = (error: unknown): string => {
  const refusal = error instanceof TRPCClientError ? error.data : undefined;
  const reason: unknown = refusal?.roleChangeReason;
  // The reason is an unchecked value from the network. Object.hasOwn keeps a string such as
  // "toString" from matching something inherited.
  if (typeof reason === 'string' && Object.hasOwn(answers, reason)) return answers[reason] as string;
  // An error that carries server data is not blamed on the offline state, even if the connection
  // has dropped since: the server did answer. Without such data, being offline is taken as the
  // cause.
  const isLost = isUnanswered(error) || (!refusal && isTrulyOffline$.peek());
  return isLost ? NO_CONNECTION : translateMutationError(error);
};
