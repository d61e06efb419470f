import { View } from 'react-native';
import { OutlineBadge } from '../../../../components/OutlineBadge';
import { useFormattedPhoneNumber } from '../../../../components/phone/PhoneNumber';
import type { ComboboxItem } from '../../../../components/pickers/comboboxItem';
import type { RenderItem } from '../../../../components/pickers/OptionRow';
import { Select } from '../../../../components/pickers/Select';
import { SettingsCard } from '../../../../components/SettingsCard';
import { Text } from '../../../../components/Text';
import { useCan } from '../../../../library/permissions/useCan';
import { useUpdatePreferences } from '../../../../library/user/useUpdatePreferences';
import { useOrgPhoneNumbers } from './useOrgPhoneNumbers';
import { usePreferredReminderPhone } from './usePreferredReminderPhone';

const TITLE = 'رقم العيادة في الرسائل';

const StateBadge = ({ isVerified }: { isVerified: boolean }) =>
  isVerified ? (
    <OutlineBadge tone="success" testID="phone-verified-badge">
      موثَّق
    </OutlineBadge>
  ) : (
    <OutlineBadge tone="warning" testID="phone-unverified-badge">
      بانتظار التوثيق
    </OutlineBadge>
  );

const PhoneItem = ({ item }: { item: ComboboxItem }) => (
  <View className="min-w-0 flex-1 flex-row items-center gap-2">
    <Text numberOfLines={1} className="font-num">
      {item.textValue}
    </Text>
    <StateBadge isVerified={item.isVerified === true} />
  </View>
);

const renderPhone: RenderItem = (item, { defaultRender, ...state }) =>
  item.type === 'new' ? defaultRender(item, state) : <PhoneItem item={item} />;

/** The clinic's number that its messages name. */
export function ReminderPhoneCard() {
  const { numbers } = useOrgPhoneNumbers();
  const { phone } = usePreferredReminderPhone();
  const { ok: canEdit } = useCan({ on: 'organization_settings', action: 'edit' });
  const { mutate: choose } = useUpdatePreferences((phoneNumberId: string | null) => ({
    preferred_reminders_message_phone_number_id: phoneNumberId,
  }));
  const format = useFormattedPhoneNumber();
  const items = numbers.map(({ id, value, isVerified }) => ({ key: id, textValue: format(value), isVerified }));
  return (
    <SettingsCard>
      <View className="gap-2">
        <View>
          <Text className="font-semibold">{TITLE}</Text>
          <Text className="text-sm text-typography-600">يتّصل به المرضى لتغيير الموعد أو للاستفسار.</Text>
        </View>
        <Select
          label={TITLE}
          placeholder="اختيار رقم"
          items={items}
          selectedKey={items.find(({ key }) => key === phone?.id)}
          onSelectionChange={(item) => choose(item?.key ?? null)}
          clearable={false}
          disabled={!canEdit}
          renderChosen={(item) => <PhoneItem item={item} />}
          testID="reminder-phone"
        >
          {renderPhone}
        </Select>
      </View>
    </SettingsCard>
  );
}
