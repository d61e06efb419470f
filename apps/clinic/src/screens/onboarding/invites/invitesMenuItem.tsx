import { router } from 'expo-router';
import MailPlus from 'lucide-react-native/icons/mail-plus';
import { View } from 'react-native';
import type { menuParts } from '../../../components/layers/MenuParts';
import { Text } from '../../../components/Text';

export const INVITES_MENU_KEY = 'invites';

export const openInvites = () => router.push('/invite');

type Options = { count: number; numberFormatter: Pick<Intl.NumberFormat, 'format'>; hasClinic: boolean };

/** The way to the user's invitations, with the number of clinics that wait for an answer. */
export const renderInvitesMenuItem = (
  { Item, Label, Icon }: Pick<typeof menuParts, 'Item' | 'Label' | 'Icon'>,
  { count, numberFormatter, hasClinic }: Options,
) => {
  const label = hasClinic ? 'الانضمام إلى عيادة أخرى' : 'الانضمام إلى عيادة';
  return (
    <Item key={INVITES_MENU_KEY} testID="invites-menu-item" textValue={label}>
      <Icon as={MailPlus} />
      <Label>{label}</Label>
      {count > 0 && (
        <View
          testID="invites-menu-count"
          className="h-5 min-w-5 items-center justify-center rounded-full bg-error-600 px-1.5"
        >
          <Text className="font-medium text-2xs text-background-0">{numberFormatter.format(count)}</Text>
        </View>
      )}
    </Item>
  );
};
