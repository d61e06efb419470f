/*
 * Turns whatever a failed attempt to create a code has thrown into a sentence for the user. The
 * checks go from the errors without a server code, through the rate limit and the invitation's own
 * state, to the general meaning of the code. The first match decides, so their order is part of
 * the behaviour.
 */
import { inviteRefusalReasonOf, retryAfterSecondsOf } from '@quorvelane/domain/teamPolicies';
import { type PluralFormatting, rateLimitedMessage } from '#/library/locale/retryAfterPhrase';
import { forReader, gendered, type ReaderGender } from '#/library/user/gendered';
import { INVITE_ERROR_AR } from '#/screens/clinicSettings/team/refusals/inviteErrorCopy';

/** Why creating a new code failed. "{wait}" stands for the time to wait. */
export const REGENERATE_CODE_FAILURE_COPY = {
  rateLimitedAfter: gendered(
    'كثرت محاولات إنشاء رمز جديد. حاول مرة أخرى بعد {wait}.',
    'كثرت محاولات إنشاء رمز جديد. حاولي مرة أخرى بعد {wait}.',
  ),
  rateLimitedWait: gendered(
    'كثرت محاولات إنشاء رمز جديد. انتظر قليلًا ثم حاول مرة أخرى.',
    'كثرت محاولات إنشاء رمز جديد. انتظري قليلًا ثم حاولي مرة أخرى.',
  ),
  forbidden: gendered(
    'لا يمكنك إنشاء رمز لدعوة بدور أو صلاحيات لا تملكها أنت.',
    'لا يمكنك إنشاء رمز لدعوة بدور أو صلاحيات لا تملكينها أنت.',
  ),
  answered: 'أُجيب عن هذه الدعوة بالفعل (قُبلت أو رُفضت)، فلا حاجة لرمز جديد.',
  expired: gendered(
    'انتهت صلاحية هذه الدعوة، فلا يمكن إنشاء رمز جديد لها. احذفها وأنشئ دعوة جديدة.',
    'انتهت صلاحية هذه الدعوة، فلا يمكن إنشاء رمز جديد لها. احذفيها وأنشئي دعوة جديدة.',
  ),
  noLongerOpen: gendered(
    'لم يعد بالإمكان إنشاء رمز جديد لهذه الدعوة: انتهت صلاحيتها أو أُجيب عنها. أنشئ دعوة جديدة إن لزم الأمر.',
    'لم يعد بالإمكان إنشاء رمز جديد لهذه الدعوة: انتهت صلاحيتها أو أُجيب عنها. أنشئي دعوة جديدة إن لزم الأمر.',
  ),
  network: gendered(
    'تعذّر إنشاء رمز جديد: يلزم الاتصال بالإنترنت. تحقق من الاتصال ثم حاول مرة أخرى.',
    'تعذّر إنشاء رمز جديد: يلزم الاتصال بالإنترنت. تحققي من الاتصال ثم حاولي مرة أخرى.',
  ),
  failed: gendered('تعذّر إنشاء رمز جديد. حاول مرة أخرى.', 'تعذّر إنشاء رمز جديد. حاولي مرة أخرى.'),
};

/** The tRPC error code; errors without one didn't come from the server. */
const codeOf = (error: unknown) => {
  // The value may be anything that was thrown, so each level is optional: null, a string or a
  // plain Error gives undefined and doesn't throw here.
  const code = (error as { data?: { code?: unknown } | null } | null | undefined)?.data?.code;
  return typeof code === 'string' ? code : undefined;
};

type Reader = { gender: ReaderGender; formatting: PluralFormatting };

export const regenerateCodeFailureMessage = (error: unknown, { gender, formatting }: Reader): string => {
  const say = (key: keyof typeof REGENERATE_CODE_FAILURE_COPY) => forReader(REGENERATE_CODE_FAILURE_COPY[key], gender);
  const code = codeOf(error);
  // Without a code the request is taken to have failed on the way, as with a TypeError from fetch.
  if (!code) return say('network');
  // Comes before the reason: a rate-limited answer that also carries "expired" still asks the user
  // to wait.
  if (code === 'TOO_MANY_REQUESTS') {
    return rateLimitedMessage(retryAfterSecondsOf(error), formatting, {
      rateLimitedWait: say('rateLimitedWait'),
      // Receives the finished phrase for the time, such as "دقيقتين" for 61 seconds, and puts it
      // into the text already chosen for the gender.
      rateLimitedAfter: (wait) => say('rateLimitedAfter').replace('{wait}', wait),
    });
  }
  const reason = inviteRefusalReasonOf(error);
  // More exact than the code, so it is checked first: FORBIDDEN with the reason "answered" says
  // that the invitation was answered, not that permissions are missing. Both reasons are also keys
  // of the copy, so a renamed key has to match them.
  if (reason === 'answered' || reason === 'expired') return say(reason);
  if (code === 'FORBIDDEN') return say('forbidden');
  if (code === 'NOT_FOUND') return INVITE_ERROR_AR.notFound;
  // BAD_REQUEST without a known reason gets a text that names both possible causes. Codes not
  // handled above, such as INTERNAL_SERVER_ERROR, end in the general failure.
  return say(code === 'BAD_REQUEST' ? 'noLongerOpen' : 'failed');
};
