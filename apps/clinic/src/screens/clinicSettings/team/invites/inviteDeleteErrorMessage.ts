/*
 * Picks the message for a failed deletion of an invitation from the error's code, worded for the
 * reader's gender.
 */
import { forReader, type GenderedText, gendered, type ReaderGender } from '#/library/user/gendered';

export const INVITE_DELETE_ERROR_COPY = {
  joined: 'قُبلت هذه الدعوة وانضمّ صاحبها إلى العيادة، فلا يمكن حذفها.',
  forbidden: gendered('لا تملك صلاحية حذف الدعوات.', 'لا تملكين صلاحية حذف الدعوات.'),
  failed: gendered('تعذّر حذف الدعوة. حاول مرة أخرى.', 'تعذّر حذف الدعوة. حاولي مرة أخرى.'),
} satisfies Record<string, GenderedText>;

/**
 * Any other code, or none, gives the general message that asks to try again.
 */
const textOf = (code: unknown): GenderedText => {
  if (code === 'CONFLICT') return INVITE_DELETE_ERROR_COPY.joined;
  return code === 'FORBIDDEN' ? INVITE_DELETE_ERROR_COPY.forbidden : INVITE_DELETE_ERROR_COPY.failed;
};

/**
 * Optional chaining lets errors without data, even null, reach that general message.
 */
export const inviteDeleteErrorMessage = (error: unknown, readerGender: ReaderGender): string =>
  forReader(textOf((error as { data?: { code?: unknown } | null } | null)?.data?.code), readerGender);
