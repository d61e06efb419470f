import { isolateLtr } from '@quorvelane/domain/arabic';
import { confirmAsync } from '../confirmAsync';
import { takeBegunSignIn } from './begunSignIn';
import { readTokenClaims } from './readTokenClaims';
import type { AuthSession } from './state';

/**
 * Prevents session fixation: anybody can send a link that contains a session. It must not lead people into another
 * account unnoticed, whether or not they are signed in, since what they enter next would belong to the sender. Somebody
 * who has just requested the link on this device isn't asked.
 */
export const agreeToOpenSession = async (held: AuthSession | null | undefined, accessToken: string) => {
  const { sub, exp = 0, email, phone } = readTokenClaims(accessToken);
  // Once the access token has expired, the server looks at the refresh token alone, which may be anybody's.
  const isSameUser = held?.user.id === sub && exp * 1000 > Date.now();
  if (isSameUser || (!held && takeBegunSignIn(email))) return true;
  const account = email || phone;
  if (!held) {
    return confirmAsync({
      title: 'تسجيل الدخول بهذا الرابط؟',
      message: `${account ? `يفتح هذا الرابط الحساب ${isolateLtr(account)}` : 'يفتح هذا الرابط حسابًا'}، وسيُحفظ فيه كل ما يُدخل بعد ذلك. لا ينبغي المتابعة إلا إن كان الحساب لك.`,
      confirmLabel: 'تسجيل الدخول',
    });
  }
  return confirmAsync({
    title: 'الانتقال إلى حساب آخر؟',
    message: `${account ? `يفتح هذا الرابط الحساب ${isolateLtr(account)}` : 'يفتح هذا الرابط حسابًا آخر'}، وسيُحفظ فيه كل ما يُدخل بعد ذلك. لا ينبغي الانتقال إلا من رابط معروف المصدر.`,
    confirmLabel: 'الانتقال إلى الحساب الآخر',
    cancelLabel: 'البقاء في حسابي',
  });
};
