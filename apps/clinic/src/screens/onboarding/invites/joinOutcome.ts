/*
 * Sorts the errors of refused requests into a fixed set of reasons and turns each reason into a
 * text for the user. Typed codes and invitations share classifyFailure but differ in how an
 * unknown one is named and in which conflicts they tell apart. The reason also decides about
 * another try: isFinalFailure separates those where repeating is pointless from those that may
 * pass.
 */
import { inviteRefusalReasonOf, retryAfterSecondsOf } from '@quorvelane/domain/teamPolicies';
import { retryAfterPhrase } from '#/library/locale/retryAfterPhrase';
import { formatCountAr } from '#/utils/arabicCounts';

export type JoinFailureReason =
  | 'network'
  | 'rate_limited'
  | 'session'
  | 'membership_disabled'
  | 'inviter_left'
  | 'authorizer_left'
  | 'gone'
  | 'invalid'
  | 'server_error';
export type JoinFailure = { status: 'failed'; reason: JoinFailureReason; retryAfterSeconds?: number };
export type JoinOutcome =
  | { status: 'joined'; organizationId: string; alreadyMember?: boolean; organizationName?: string | null }
  | { status: 'declined' }
  | JoinFailure;

/**
 * Undefined for anything without data.code, including null and plain errors.
 */
const codeOf = (error: unknown) => (error as { data?: { code?: string } } | null)?.data?.code;

const failed = (reason: JoinFailureReason): JoinFailure => ({ status: 'failed', reason });

const classifyFailure = (error: unknown, unknownInvite: 'gone' | 'invalid'): JoinFailure => {
  const code = codeOf(error);
  // An error without a code is taken as one that never got an answer from the server, such as a
  // failed fetch.
  if (!code) return failed('network');
  if (code === 'TOO_MANY_REQUESTS') {
    return { ...failed('rate_limited'), retryAfterSeconds: retryAfterSecondsOf(error) };
  }
  if (code === 'UNAUTHORIZED' || code === 'FORBIDDEN') return failed('session');
  if (code === 'NOT_FOUND' || code === 'BAD_REQUEST') return failed(unknownInvite);
  // False for every code but CONFLICT. That, and any conflict other than the two named below, ends
  // as server_error.
  const reason = code === 'CONFLICT' && inviteRefusalReasonOf(error);
  return failed(reason === 'inviter_left' || reason === 'authorizer_left' ? reason : 'server_error');
};

/** Why a typed code was refused. */
export const classify = (error: unknown) => classifyFailure(error, 'invalid');

/** Why an answer to an invitation was refused. */
export const classifyContactFailure = (error: unknown): JoinFailure =>
  codeOf(error) === 'CONFLICT' && inviteRefusalReasonOf(error) === 'membership_disabled'
    ? failed('membership_disabled')
    : classifyFailure(error, 'gone');

/** The outcome of an acceptance that was refused. For somebody who is a member already, the clinic counts as joined. */
export const contactAcceptResult = (error: unknown, organizationId: string): JoinOutcome => {
  const reason = inviteRefusalReasonOf(error);
  // A conflict without a known reason also counts as membership. One with inviter_left, for
  // example, goes on to classifyContactFailure and stays a failure.
  const isMember = codeOf(error) === 'CONFLICT' && (reason === null || reason === 'already_member');
  return isMember ? { status: 'joined', organizationId, alreadyMember: true } : classifyContactFailure(error);
};

/**
 * The reasons left out are network, rate_limited, session and server_error: they can pass, so the
 * choice is kept for the next try.
 */
const FINAL: readonly JoinFailureReason[] = [
  'invalid',
  'gone',
  'membership_disabled',
  'inviter_left',
  'authorizer_left',
];

/** Whether trying again can't succeed. */
export const isFinalFailure = ({ reason }: JoinFailure) => FINAL.includes(reason);

const ASK_AGAIN = 'يلزم طلب دعوة جديدة من العيادة.';
/**
 * The type demands a text for every reason except rate_limited, whose message depends on the
 * waiting time and is built below.
 */
const messages: Record<Exclude<JoinFailureReason, 'rate_limited'>, string> = {
  network: 'لا يمكن الوصول إلى الخادم. يمكن إعادة المحاولة عند توفّر الاتصال بالإنترنت.',
  session: 'انتهت صلاحية الجلسة. يلزم تسجيل الدخول مجددًا.',
  membership_disabled: 'عضويتك في هذه العيادة معطّلة. يمكن لمدير العيادة إعادة تفعيلها.',
  inviter_left: `لم يعد صاحب الدعوة عضوًا في العيادة. ${ASK_AGAIN}`,
  authorizer_left: `لم يعد من منح صلاحيات هذه الدعوة عضوًا في العيادة. ${ASK_AGAIN}`,
  gone: `لم تعد هذه الدعوة صالحة. ${ASK_AGAIN}`,
  invalid: 'الرمز غير صحيح أو انتهت صلاحيته.',
  server_error: 'حدث خطأ غير متوقّع. يمكن إعادة المحاولة بعد قليل.',
};

export const joinFailureMessage = ({ reason, retryAfterSeconds }: JoinFailure, locale: string) => {
  if (reason !== 'rate_limited') return messages[reason];
  const formatting = {
    pluralRules: new Intl.PluralRules(locale),
    formatNumber: (count: number) => formatCountAr(count, locale),
  };
  // A missing or zero waiting time gives the vague wording for a short while instead of a number.
  const wait = retryAfterSeconds ? retryAfterPhrase(retryAfterSeconds, formatting) : 'قليل';
  return `محاولات كثيرة خلال وقت قصير. يمكن إعادة المحاولة بعد ${wait}.`;
};
