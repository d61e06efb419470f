import type { ReactNode } from 'react';
import { View, type ViewProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { Text } from './Text';

const tones = {
  info: { box: 'bg-info-100', icon: 'text-info-700', text: 'text-info-800' },
  success: { box: 'bg-success-100', icon: 'text-success-700', text: 'text-success-800' },
  warning: { box: 'bg-warning-100', icon: 'text-warning-700', text: 'text-warning-800' },
  error: { box: 'bg-error-100', icon: 'text-error-700', text: 'text-error-800' },
};
export type NoticeTone = keyof typeof tones;

type Props = Omit<ViewProps, 'children'> & {
  tone: NoticeTone;
  icon: IconComponent;
  /** Smaller, with only the icon in colour: for what people need to know only once. */
  isOutlined?: boolean;
  /** A string gets the notice's text style; anything else is drawn as it is. */
  children: ReactNode;
};

/** A notice among the fields that it is about. */
export const NoticeBox = ({ tone, icon, isOutlined = false, className, children, ...props }: Props) => (
  <View
    className={mergeClasses(
      'w-full flex-row items-center gap-2 rounded-md p-3',
      isOutlined ? 'items-start border border-outline-200 bg-surface px-3 py-2.5' : tones[tone].box,
      className,
    )}
    {...props}
  >
    <Icon as={icon} className={mergeClasses(isOutlined ? 'size-4' : 'size-5', tones[tone].icon)} />
    {typeof children === 'string' ? (
      <Text
        className={mergeClasses('flex-1', isOutlined ? 'text-typography-700 text-xs' : `text-sm ${tones[tone].text}`)}
      >
        {children}
      </Text>
    ) : (
      <View className="flex-1">{children}</View>
    )}
  </View>
);
