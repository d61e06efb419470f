/*
 * Draws the narrow arrow button that completes a split button, and the menu that it opens. Each
 * option becomes an item whose key is the option's id; choosing one looks the id up again and runs
 * that option's `onPress`, so calling, copying or writing is left to the option. A key without an
 * option does nothing.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { View } from 'react-native';
import { Button, type ButtonAction, ButtonIcon } from '#/components/Button';
import { WhatsAppIcon } from '#/components/icons';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { phoneIconByType } from '#/components/phone/phoneIconByType';
import { Text } from '#/components/Text';
import type { PhoneChoiceOption } from './usePatientActions';

/**
 * Names both the menu and its button, which shows just an arrow and needs words for screen
 * readers.
 */
const labels = { phone: 'اختيار رقم آخر', whatsapp: 'مراسلة رقم آخر عبر واتساب' };

type Props = {
  kind: 'phone' | 'whatsapp';
  /**
   * Ids must be unique, even if two options have the same phone number, because the choice is
   * found by id.
   */
  options: readonly PhoneChoiceOption[];
  /**
   * Should match the first half's look, as the two are drawn as one button.
   */
  action: Extract<ButtonAction, 'primary' | 'secondary'>;
};

/** The second half of a split button to call or write: a menu of the patient's phone numbers. */
export const PhoneChoiceSegment = ({ kind, options, action }: Props) => (
  <ResponsiveMenu
    label={labels[kind]}
    placement="bottom"
    offset={5}
    onAction={(key) => options.find(({ id }) => id === key)?.onPress()}
    trigger={(props) => (
      <Button
        part="last"
        variant="outline"
        size="sm"
        action={action}
        aria-label={labels[kind]}
        testID={`patient-${kind}-numbers`}
        className="px-2"
        {...props}
      >
        <ButtonIcon as={ChevronDown} />
      </Button>
    )}
  >
    {({ Item, Icon }) =>
      options.map(({ id, phone, isPrimary }) => (
        <Item key={id} textValue={phone} testID={`patient-${kind}-number`}>
          <Icon as={kind === 'whatsapp' ? WhatsAppIcon : phoneIconByType(phone)} />
          <PhoneNumber value={phone} className="shrink font-num text-sm" />
          {isPrimary && (
            <View className="rounded-full bg-background-200 px-2 py-0.5">
              <Text className="text-typography-600 text-xs">الأساسي</Text>
            </View>
          )}
        </Item>
      ))
    }
  </ResponsiveMenu>
);
