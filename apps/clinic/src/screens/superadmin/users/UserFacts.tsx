/*
 * Lays out an account's sign-in details and status as lines of label and value, in two groups that
 * stand side by side on wide screens. The exported pieces build on each other: Field makes the
 * line, TextValue fills it with text or a dash, and ConfirmationRow fills it with an icon and a
 * word. A contact that is missing keeps its line, but has no copy button and no confirmation line.
 */
import type { UserDetail } from '@quorvelane/superadmin-db/answers';
import { isToday } from 'date-fns';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import CircleDashed from 'lucide-react-native/icons/circle-dashed';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { CopyValueButton } from '#/components/CopyValueButton';
import { Icon } from '#/components/Icon';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { RowGroup } from '#/components/RowGroup';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import { userName } from './userName';

/** A label, and its value at the other end of the line. */
export const Field = ({ label, value }: { label: string; value: ReactNode }) => (
  <View className="min-h-10 flex-row items-center gap-4 px-4 py-1">
    <Text className="shrink-0 text-typography-500 text-xs">{label}</Text>
    <View className="min-w-0 flex-1 flex-row items-center justify-end gap-1">{value}</View>
  </View>
);

/**
 * The value has to be able to shrink, or a long one would push the copy button beside it out of
 * the line.
 */
const strong = 'min-w-0 shrink text-end font-medium text-sm';

type TextValueProps = { value?: string | null; className?: string; testID?: string };

/**
 * Null, undefined, empty text and mere spaces all end as the dash, because trimming leaves nothing
 * to show. That is why TextValue without a value can stand for a missing contact. Longer text is
 * cut after two lines.
 */
export const TextValue = ({ value, className, testID }: TextValueProps) => (
  <SensitiveText numberOfLines={2} className={mergeClasses(strong, className)} testID={testID}>
    {value?.trim() || '—'}
  </SensitiveText>
);

/**
 * Only the presence of the date counts: it decides the icon, the colour and the word, and the date
 * itself isn't shown. Null and undefined both mean not confirmed.
 */
export const ConfirmationRow = ({ label, confirmedAt }: { label: string; confirmedAt?: Date | null }) => {
  const look = confirmedAt ? 'text-success-700' : 'text-typography-500';
  return (
    <Field
      label={label}
      value={
        <>
          <Icon as={confirmedAt ? CircleCheck : CircleDashed} className={`size-4 ${look}`} />
          <Text className={`font-medium text-sm ${look}`}>{confirmedAt ? 'مؤكَّد' : 'غير مؤكَّد'}</Text>
        </>
      }
    />
  );
};

/** An account's contacts and status. */
export function UserFacts({ user }: { user: UserDetail }) {
  const { email, phone, createdAt, lastActivityAt, isBanned } = user;
  const { hourMinuteFormatter } = useLocale();
  const shortDate = useShortDate();
  // The day is the calendar day on this device, not the last 24 hours. Activity at 23:50 that is
  // viewed at 00:10 gets the full date with its time, though it was 20 minutes ago. Without any
  // activity isToday is skipped and the empty value goes to shortDate.
  const lastSeen =
    lastActivityAt && isToday(lastActivityAt)
      ? `اليوم، ${hourMinuteFormatter.format(lastActivityAt)}`
      : shortDate(lastActivityAt, { withTime: true });
  // The email is rendered without TextValue, which would cut it after two lines. The confirmation
  // lines depend on the contact as well as on the date, so an account without a phone isn't
  // described as having an unconfirmed one.
  return (
    <View className="gap-3 p-4 pt-0 md:flex-row md:items-start">
      <View className="md:min-w-0 md:flex-1">
        <RowGroup title="بيانات الدخول">
          <Field label="الاسم" value={<TextValue value={userName(user)} />} />
          <Field
            label="البريد الإلكتروني"
            value={
              <>
                {/* Never cut: part of an address is of no use. */}
                {email ? <SensitiveText className={strong}>{email}</SensitiveText> : <TextValue />}
                {email ? (
                  <View className="-me-2">
                    <CopyValueButton value={email} label="نسخ البريد الإلكتروني" testID="copy-user-email" />
                  </View>
                ) : null}
              </>
            }
          />
          {email ? <ConfirmationRow label="تأكيد البريد" confirmedAt={user.emailConfirmedAt} /> : null}
          <Field
            label="رقم الهاتف"
            value={
              <>
                {phone ? <PhoneNumber value={phone} className={strong} /> : <TextValue />}
                {phone ? (
                  <View className="-me-2">
                    <CopyValueButton value={phone} label="نسخ رقم الهاتف" testID="copy-user-phone" />
                  </View>
                ) : null}
              </>
            }
          />
          {phone ? <ConfirmationRow label="تأكيد الهاتف" confirmedAt={user.phoneConfirmedAt} /> : null}
        </RowGroup>
      </View>
      <View className="md:min-w-0 md:flex-1">
        <RowGroup title="الحساب">
          <Field label="أُنشئ الحساب" value={<TextValue value={shortDate(createdAt)} />} />
          <Field label="آخر دخول" value={<TextValue value={lastSeen} />} />
          <Field
            label="الحظر"
            value={
              <TextValue value={isBanned ? 'محظور' : 'غير محظور'} className={isBanned ? 'text-error-600' : undefined} />
            }
          />
        </RowGroup>
      </View>
    </View>
  );
}
