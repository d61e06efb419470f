/*
 * Lays out a clinic as a list row: an icon, the name with an optional badge beside it, a line
 * below and optional actions. The name may shrink and is cut to one line, which leaves room for
 * the badge. The row is marked as leading somewhere only if onPress is given, so callers control
 * both with one prop.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';

type Props = {
  icon: IconComponent;
  name: string;
  badge?: ReactNode;
  sub: string;
  actions?: ReactNode;
  /** Leads to the clinic's page. */
  onPress?: () => void;
  variant?: 'odd' | 'even';
  testID: string;
};

/** A clinic, as the pages of accounts and clinics list it. */
export const ClinicListItem = ({ icon, name, badge, sub, actions, onPress, variant, testID }: Props) => (
  <ListDetailItem
    variant={variant}
    media={<Icon as={icon} className="size-5 text-typography-600" />}
    name={name}
    wrapMainWithText={false}
    main={
      <View className="flex-row items-center gap-2">
        <Text numberOfLines={1} className="min-w-0 shrink font-medium">
          {name}
        </Text>
        {badge}
      </View>
    }
    sub={sub}
    actions={actions}
    onPress={onPress}
    navigates={onPress !== undefined}
    testID={testID}
  />
);
