/*
 * Draws the frame of a permission card: a bordered group with an icon and a heading, above
 * whatever the caller passes as children. When there are validation messages, the heading row also
 * gets a button that shows them as a bulleted alert. The component holds no state, and an omitted
 * or empty list leaves the button out.
 */
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { showAlert } from '#/device/alert';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { IconButton } from '../IconButton';
import { Text } from '../Text';

type Props = {
  icon: IconComponent;
  /** Mirrors an icon that shows a direction. */
  rtl: boolean;
  /**
   * Serves as the visible heading, as the group's accessible name and as the title of the alert.
   */
  title: string;
  /** The validation errors of its choices. */
  errorMessages?: readonly string[];
  children: ReactNode;
};

/** The permissions for one kind of record. It stands in `PermissionCards`. */
export const PermissionCardShell = ({ icon, rtl, title, errorMessages = [], children }: Props) => (
  <View
    role="group"
    aria-label={title}
    className="gap-1 rounded-lg border border-outline-200 bg-surface px-3 pt-1 pb-2"
  >
    <View className="min-h-9 flex-row items-center gap-2">
      <Icon as={icon} className={mergeClasses('size-5 text-primary-600', rtl && 'rtl:-scale-x-100')} />
      <Text role="heading" className="min-w-0 flex-1 font-semibold text-sm">
        {title}
      </Text>
      {errorMessages.length > 0 && (
        <IconButton
          icon={CircleAlert}
          label="عرض أخطاء التحقّق"
          className="-my-1 -me-2"
          iconClassName="text-error-600"
          onPress={() => showAlert(title, errorMessages.map((message) => `• ${message}`).join('\n'))}
        />
      )}
    </View>
    {children}
  </View>
);
