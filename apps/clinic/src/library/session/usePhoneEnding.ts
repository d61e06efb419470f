import { isolateLtr } from '@quorvelane/domain/arabic';
import type { Factor } from '@supabase/auth-js';
import { useLocale } from '../locale/LocaleProvider';
import { withLocalDigits } from '../locale/withLocalDigits';

/** A second factor as our server describes it: of a phone it also tells the last digits of the number. */
export type SecondFactor = Factor & { phone_ending?: string };

/** Says to which phone a second factor sends its codes, as far as whoever knows only the password may read it. */
export const usePhoneEnding = () => {
  const { numberFormatter } = useLocale();
  return (ending: string | undefined) =>
    ending && `رقم ينتهي بـ\u00a0${isolateLtr(withLocalDigits(ending, numberFormatter))}`;
};
