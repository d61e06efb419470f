/*
 * Shows below a code how long it remains valid or that it has expired, with any failure to create
 * a new one underneath.
 */
import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { forReader, type ReaderGender } from '#/library/user/gendered';
import { type CodeExpiry, formatCodeTimeLeft } from './computeCodeExpiry';
import { INVITER_COPY } from './inviterCopy';

type Props = {
  /**
   * Computed by the caller; the note has no timer, so the time shown is only as recent as the last
   * render.
   */
  expiry: CodeExpiry;
  /** Why creating a new code failed. */
  regenerateFailure?: string;
  readerGender: ReaderGender;
};

export function CodeExpiryNote({ expiry, regenerateFailure, readerGender }: Props) {
  const { numberFormatter } = useLocale();
  // The formatter is passed in so that the count is written with the digits of the reader's
  // locale. The result is used only while the code is valid.
  const left = formatCodeTimeLeft(expiry, (count) => numberFormatter.format(count));
  return (
    <View className="gap-1">
      {expiry.isExpired ? (
        <Text className="text-center text-error-600">{forReader(INVITER_COPY.codeExpired, readerGender)}</Text>
      ) : (
        <Text className="text-center text-sm text-typography-500">
          {forReader(INVITER_COPY.codeLeft, readerGender).replace('{left}', left)}
        </Text>
      )}
      {regenerateFailure && (
        <Text role="alert" className="text-center text-error-600 text-sm">
          {regenerateFailure}
        </Text>
      )}
    </View>
  );
}
