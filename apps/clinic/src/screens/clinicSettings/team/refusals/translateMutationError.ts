import { DIFF_RULE_CODE_AR, POLICY_REASON_AR } from '@quorvelane/domain/permissions/permissionTexts';
import type { DiffError } from '@quorvelane/domain/teamPolicies';
import { TRPCClientError } from '@trpc/client';
import { refusalCode } from '#/library/api/refusalCode';

export const GENERIC_SAVE_ERROR_AR = 'حدث خطأ غير متوقع أثناء حفظ الصلاحيات. حاول مرة أخرى.';

/** Shown before the permissions are opened, and if the connection is lost while they are edited. */
export const NO_CONNECTION_FOR_PERMISSIONS =
  'يلزم الاتصال بالإنترنت لتعديل صلاحيات العضو. حاول مرة أخرى عند عودة الاتصال.';

/** A rule that the sent permissions broke, as the server names it. */
export type ServerValidationError = DiffError;

type Loose = { code?: unknown; on?: unknown; action?: unknown; dependent?: unknown } | null;

const isPair = (value: unknown) => {
  const { on, action } = (value ?? {}) as { on?: unknown; action?: unknown };
  return typeof on === 'string' && typeof action === 'string';
};

const isValidationError = (item: unknown): item is ServerValidationError => {
  if (typeof item !== 'object' || item === null) return false;
  const { code, dependent } = item as NonNullable<Loose>;
  return typeof code === 'string' && isPair(typeof dependent === 'object' && dependent ? dependent : item);
};

/** The broken rules in the server's answer; null if there are none. */
export const extractServerValidationErrors = (error: unknown): ServerValidationError[] | null => {
  const cause: unknown = error instanceof TRPCClientError ? error.data?.cause : null;
  const broken = Array.isArray(cause) ? cause.filter(isValidationError) : [];
  return broken.length > 0 ? broken : null;
};

const textOf = (texts: Readonly<Record<string, string>>, code: string | undefined) =>
  (code !== undefined && Object.hasOwn(texts, code) && texts[code]) || GENERIC_SAVE_ERROR_AR;

export const translateValidationError = (error: ServerValidationError): string => {
  if ('dependent' in error) return textOf(DIFF_RULE_CODE_AR, error.code);
  const isLocked = error.code === 'MUST_BE_LOCKED_ON' || error.code === 'MUST_BE_LOCKED_OFF';
  return textOf(POLICY_REASON_AR, isLocked ? error.reason : error.code);
};

/** Says why permissions could not be saved, one line for each broken rule. */
export const translateMutationError = (error: unknown): string => {
  const broken = extractServerValidationErrors(error);
  if (broken) {
    const lines = new Set(broken.map((one) => `• ${translateValidationError(one)}`));
    return ['تعذّر حفظ الصلاحيات للأسباب التالية:', ...lines].join('\n');
  }
  const code = refusalCode(error);
  if (code === 'UNAUTHORIZED') return 'انتهت صلاحية الجلسة. الرجاء تسجيل الدخول مرة أخرى.';
  if (code === 'FORBIDDEN') return 'ليس لديك صلاحية تعديل صلاحيات هذا العضو.';
  return GENERIC_SAVE_ERROR_AR;
};
