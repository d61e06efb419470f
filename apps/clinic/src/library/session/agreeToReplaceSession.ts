import { confirmAsync } from '../confirmAsync';
import { readTokenClaims } from './readTokenClaims';
import type { AuthSession } from './state';

/**
 * Against session fixation: anybody can send a link that contains a session. While somebody is signed in, it must not
 * switch them to another account unnoticed, since what they enter next would belong to the sender.
 */
export const agreeToReplaceSession = async (held: AuthSession | null | undefined, accessToken: string) => {
  const { sub, exp = 0, email, phone } = readTokenClaims(accessToken);
  // The server checks whose a token is only until it ends; after that the refresh token alone decides.
  const isSameUser = held?.user.id === sub && exp * 1000 > Date.now();
  if (!held || isSameUser) return true;
  const account = email || phone;
  return confirmAsync({
    title: 'الانتقال إلى حساب آخر؟',
    message: `${account ? `يفتح هذا الرابط الحساب ${account}` : 'يفتح هذا الرابط حسابًا آخر'}، وسيُحفظ فيه كل ما يُدخل بعد ذلك. لا ينبغي الانتقال إلا من رابط معروف المصدر.`,
    confirmLabel: 'الانتقال إلى الحساب الآخر',
    cancelLabel: 'البقاء في حسابي',
  });
};
