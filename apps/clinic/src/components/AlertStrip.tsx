import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Info from 'lucide-react-native/icons/info';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import X from 'lucide-react-native/icons/x';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { IconButton } from './IconButton';
import { Text } from './Text';

type Look = { icon: IconComponent; strip: string; text: string };
const info: Look = { icon: Info, strip: 'border-info-200 bg-info-100', text: 'text-info-900' };
const looks: Readonly<Record<string, Look>> = {
  info,
  warn: { icon: TriangleAlert, strip: 'border-warning-200 bg-warning-100', text: 'text-warning-900' },
  error: { icon: CircleAlert, strip: 'border-error-200 bg-error-100', text: 'text-error-900' },
};

type Props = {
  /** "info", "warn" or "error"; anything else counts as "info". */
  level: string | null;
  message: string;
  /** Replaces the icon of the level. */
  icon?: IconComponent;
  testID: string;
  /** What can be done about it: a small button. */
  action?: ReactNode;
  /** Absent where the notice can't be closed. */
  onDismiss?: () => void;
  dismissLabel?: string;
  dismissTestID?: string;
};

/** A notice across the whole width, above everything else. */
export function AlertStrip({
  level,
  message,
  icon,
  testID,
  action,
  onDismiss,
  dismissLabel = 'إغلاق التنبيه',
  dismissTestID,
}: Props) {
  const look = looks[level ?? ''] ?? info;
  const { strip, text } = look;
  return (
    <View
      role="status"
      testID={testID}
      className={mergeClasses('min-h-11 flex-row items-center gap-3 border-b px-4 py-2', strip)}
    >
      <Icon as={icon ?? look.icon} className={mergeClasses('size-5', text)} />
      <Text className={mergeClasses('flex-1 text-sm', text)}>{message}</Text>
      {action}
      {onDismiss && <IconButton icon={X} label={dismissLabel} testID={dismissTestID} onPress={onDismiss} />}
    </View>
  );
}
