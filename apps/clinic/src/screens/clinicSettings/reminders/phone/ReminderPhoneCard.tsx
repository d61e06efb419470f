/*
 * Lets staff pick the clinic's number from a list, add a new one, or verify the one already
 * picked. Adding and verifying share one piece of state, which is spread into
 * OrgPhoneVerificationLayer: adding opens the layer at the phone step, while Unverified first has
 * a code sent and then opens it at the code step. When the layer reports a verified id, that id is
 * saved as the preference before the success toast appears. The chosen number itself is not kept
 * in local state; it comes from usePreferredReminderPhone, so the card follows the stored
 * preference.
 */
import { useValue } from '@legendapp/state/react';
import { isPhoneNumberOfType } from '@quorvelane/phone/phoneNumbers';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { errorMessage } from '#/components/forms/errorMessage';
import { useFormError } from '#/components/forms/useFormError';
import { NoticeBox } from '#/components/NoticeBox';
import { OutlineBadge } from '#/components/OutlineBadge';
import { useFormattedPhoneNumber } from '#/components/phone/PhoneNumber';
import { type ComboboxItem, isNewComboboxItem } from '#/components/pickers/comboboxItem';
import type { RenderItem } from '#/components/pickers/OptionRow';
import { Select } from '#/components/pickers/Select';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import { tellFailure } from '#/components/tellFailure';
import { showToast } from '#/components/toast';
import { useCan } from '#/library/permissions/useCan';
import { isTrulyOffline$ } from '#/library/session/offline';
import { useUpdateRemindersPreferences } from '#/records/patients/useRemindersPreferences';
import { OrgPhoneVerificationLayer, type VerificationStep } from './OrgPhoneVerificationLayer';
import { useOrgPhoneNumbers } from './useOrgPhoneNumbers';
import { usePreferredReminderPhone } from './usePreferredReminderPhone';
import { type AwaitedPhone, CODE_NOT_SENT, useSendCode } from './useSendCode';

const TITLE = 'رقم العيادة في الرسائل';

/**
 * Drawn both in the open list and, through renderChosen, in the closed control, so a number
 * carries its badge in both places.
 */
const PhoneItem = ({ item }: { item: ComboboxItem }) => (
  <View className="min-w-0 flex-1 flex-row items-center gap-2">
    <Text numberOfLines={1} className="font-num">
      {item.textValue}
    </Text>
    {item.isVerified ? (
      <OutlineBadge tone="success" testID="phone-verified-badge">
        موثَّق
      </OutlineBadge>
    ) : (
      <OutlineBadge tone="warning" testID="phone-unverified-badge">
        بانتظار التوثيق
      </OutlineBadge>
    )}
  </View>
);

/**
 * The entry for adding a number sets no isVerified, so PhoneItem would give it the unverified
 * badge; it takes the default look instead.
 */
const renderPhone: RenderItem = (item, { defaultRender, ...state }) =>
  isNewComboboxItem(item) ? defaultRender(item, state) : <PhoneItem item={item} />;

type Verification = { isOpen: boolean; step: VerificationStep; awaited?: AwaitedPhone };
/**
 * Serves as the initial state and as the state after closing, so closing also drops the awaited
 * phone and goes back to the phone step.
 */
const CLOSED: Verification = { isOpen: false, step: 'phone' };

/** Chooses the clinic's phone number that messages name. They name it only once it is verified. */
export function ReminderPhoneCard() {
  // These already include numbers verified on this device whose rows have not caught up, so a
  // badge can change before the next sync.
  const { numbers, isLoaded } = useOrgPhoneNumbers();
  // phone is null when nothing is chosen, but also when the stored id matches none of the clinic's
  // numbers; in the second case phoneNumberId still holds that id.
  const { phone, phoneNumberId, isUnverifiedSelection } = usePreferredReminderPhone();
  const { ok: canEdit } = useCan({ on: 'organization_settings', action: 'edit' });
  // Blocks adding and verifying; picking a number that is already listed depends on canEdit alone.
  const isOffline = useValue(isTrulyOffline$);
  const { mutateAsync: update } = useUpdateRemindersPreferences();
  const format = useFormattedPhoneNumber();
  const [verification, setVerification] = useState(CLOSED);

  /** Resolves to whether the number is chosen now. */
  const choose = async (id: string | null) =>
    id === phoneNumberId ||
    tellFailure('ReminderPhoneCard', update({ preferredPhoneNumberId: id }), 'تعذّر حفظ رقم العيادة');
  // The id is the key, and the formatted value is for display only. Select is given the chosen
  // item rather than its key, so it is looked up by phone?.id; without a phone that is undefined
  // and matches no item.
  const items = numbers.map(({ id, value, isVerified }) => ({ key: id, textValue: format(value), isVerified }));

  // The note that no number is chosen needs phone to be null and the Unverified notice needs a
  // phone, so they exclude each other. A verified choice shows neither.
  return (
    <SettingsCard>
      <View className="gap-2">
        <PreferenceHeading title={TITLE} description="يتّصل به المرضى لتغيير الموعد أو للاستفسار." />
        <Select
          label={TITLE}
          placeholder="اختيار رقم"
          items={items}
          selectedKey={items.find(({ key }) => key === phone?.id)}
          onSelectionChange={(item) => void choose(item?.key ?? null)}
          newItem={{
            textValue: () => 'إضافة رقم...',
            // Replaces the whole state, so no awaited phone from an earlier attempt is carried
            // into adding a number.
            onPress: () => setVerification({ isOpen: true, step: 'phone' }),
            isDisabled: isOffline,
          }}
          clearable={false}
          disabled={!canEdit}
          renderChosen={(item) => <PhoneItem item={item} />}
          testID="reminder-phone"
        >
          {renderPhone}
        </Select>
        {isLoaded && !phone && (
          <Text className="text-typography-600 text-xs">لا تذكر الرسائل رقمًا حتى يُختار رقم موثَّق.</Text>
        )}
        {phone && isUnverifiedSelection && (
          <Unverified
            phone={phone}
            canVerify={canEdit}
            isOffline={isOffline}
            onSent={(awaited) => setVerification({ isOpen: true, step: 'code', awaited })}
          />
        )}
        {canEdit && isOffline && (
          <Text className="text-typography-600 text-xs">يلزم الاتصال بالإنترنت لإضافة رقم أو توثيقه.</Text>
        )}
      </View>
      <OrgPhoneVerificationLayer
        {...verification}
        onStepChange={(step) => setVerification((current) => ({ ...current, step }))}
        onVerified={async (id) => {
          // choose gives true at once if this id is already the stored one, as when the chosen
          // number itself has just been verified. If saving fails, the handler stops here, because
          // the toast says that messages will name the number.
          if (!(await choose(id))) return;
          showToast({ id: 'org-phone-verified', text: 'وُثّق الرقم، وستذكره الرسائل.', tone: 'success' });
        }}
        onClose={() => setVerification(CLOSED)}
      />
    </SettingsCard>
  );
}

/**
 * Without canVerify the button is absent; isOffline only disables it.
 */
type UnverifiedProps = {
  phone: Pick<AwaitedPhone, 'id' | 'value'>;
  canVerify: boolean;
  isOffline: boolean;
  onSent: (awaited: AwaitedPhone) => void;
};

/**
 * Explains why the chosen number is not named, and offers verification only for a mobile number.
 * It handles just the sending of the code; entering it happens in the layer that onSent opens.
 */
function Unverified({ phone, canVerify, isOffline, onSent }: UnverifiedProps) {
  // Older records may contain landlines, which can't be verified.
  const isMobile = isPhoneNumberOfType(phone.value, ['MOBILE']);
  const { sendCode, isPending } = useSendCode();
  const { error, setError, clearError } = useFormError();
  // Catches a failed send itself, so the button can start it without awaiting it.
  const verify = async () => {
    // Removes the message of an earlier attempt before the new one starts.
    clearError();
    try {
      // onSent runs only once sendCode has resolved, so a failed send leaves the user on the card.
      // If the server answers with 60 seconds, the awaited phone's resendAt lies 60,000
      // milliseconds after that answer.
      onSent(await sendCode(phone));
    } catch (failure) {
      setError(errorMessage(failure, CODE_NOT_SENT));
    }
  };
  return (
    <>
      <NoticeBox tone="warning" icon={TriangleAlert} testID="phone-unverified-note">
        {isMobile
          ? 'لا تذكر الرسائل رقمًا للعيادة حتى يُوثَّق هذا الرقم.'
          : 'لا تذكر الرسائل هذا الرقم: لا يمكن توثيق إلا أرقام الجوّال.'}
      </NoticeBox>
      {canVerify && isMobile && (
        <Button
          variant="outline"
          size="sm"
          className="self-start"
          isLoading={isPending}
          isDisabled={isOffline}
          onPress={() => void verify()}
          testID="verify-chosen-phone"
        >
          <ButtonText>توثيق الرقم</ButtonText>
        </Button>
      )}
      {error && (
        <Text role="alert" className="text-error-700 text-sm">
          {error}
        </Text>
      )}
    </>
  );
}
