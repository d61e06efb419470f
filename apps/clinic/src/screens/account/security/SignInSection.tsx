/*
 * Lists the account's email address, password and phone number, each with a button that opens the
 * dialog to add or change it through `onOpen`. A linked phone can also be unlinked here, which
 * goes through `useUnlinkIdentity` and reloads the data afterwards.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { SectionHeader } from '#/components/SectionHeader';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import type { SecurityDialogName } from './SecurityDialog';
import type { SecuritySettingsData } from './securityData';
import { useUnlinkIdentity } from './useUnlinkIdentity';

type Props = { data: SecuritySettingsData; onOpen: (dialog: SecurityDialogName) => void; reload: () => void };

export const RowButton = ({ label, testID, onPress }: { label: string; testID: string; onPress: () => void }) => (
  <Button size="sm" variant="outline" action="secondary" testID={testID} onPress={onPress}>
    <ButtonText>{label}</ButtonText>
  </Button>
);

/**
 * Added to the question before unlinking, because removing the phone identity leaves the second
 * factor on the same number in place.
 */
const CODES_STAY = 'أما رموز التحقق بخطوتين فتبقى تُرسل إلى هذا الرقم، إلى أن تُزال طريقته من «التحقق بخطوتين».';

export function SignInSection({ data, onOpen, reload }: Props) {
  // A pending `newEmail` takes precedence over `email` below: the row shows the awaited address
  // and the button opens `pendingEmail`. Without one, the button opens `email` or `addEmail`,
  // depending on whether there is an address.
  const { email, newEmail, phone, hasPassword, identities } = data;
  const unlink = useUnlinkIdentity(reload);
  // Undefined if the phone is no way to sign in, and then there is no unlink button. With a phone
  // identity alone and no email the button is missing too; an email or a second identity brings it
  // back.
  const phoneIdentity = identities.find(({ provider }) => provider === 'phone');
  // Factors are matched by the ending of their number: 963944123456 matches an ending of 3456. The
  // check for an empty ending matters, since `endsWith('')` is true for every string. Unverified
  // factors don't count.
  const getsCodes = data.factors.some(
    ({ status, phone_ending }) => status === 'verified' && phone_ending && phone.endsWith(phone_ending),
  );
  /** Only if there is another way to sign in: otherwise the user would lock themselves out. */
  const canUnlinkPhone = phoneIdentity && (email || identities.length > 1);
  return (
    <>
      <SectionHeader title="تسجيل الدخول" />
      <ListDetailItem
        main="البريد الإلكتروني"
        sub={
          newEmail || email ? (
            <SensitiveText className="text-typography-500 text-xs">
              {newEmail ? `بانتظار تأكيد ${newEmail}` : email}
            </SensitiveText>
          ) : (
            'لا يوجد'
          )
        }
        actions={
          <RowButton
            label={`${newEmail ? 'إكمال ال' : ''}${email ? 'تغيير' : 'إضافة'}`}
            testID="change-email"
            onPress={() => onOpen(newEmail ? 'pendingEmail' : email ? 'email' : 'addEmail')}
          />
        }
      />
      <ListDetailItem
        main="كلمة المرور"
        sub={hasPassword ? 'لديك كلمة مرور' : 'لم تُحدّد بعد'}
        actions={
          <RowButton
            label={hasPassword ? 'تغيير' : 'إضافة'}
            testID="open-change-password"
            onPress={() => onOpen('password')}
          />
        }
      />
      <ListDetailItem
        main="رقم الهاتف"
        sub={phone ? <PhoneNumber value={`+${phone}`} className="text-typography-500 text-xs" /> : 'لا يوجد'}
        actions={
          <View className="flex-row gap-2">
            {canUnlinkPhone && (
              <RowButton
                label="إلغاء الربط"
                testID="unlink-phone"
                onPress={() => unlink(phoneIdentity, 'الهاتف', getsCodes ? CODES_STAY : undefined)}
              />
            )}
            <RowButton label={phone ? 'تغيير' : 'إضافة'} testID="open-add-phone" onPress={() => onOpen('phone')} />
          </View>
        }
      />
    </>
  );
}
