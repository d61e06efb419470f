import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { Text } from './Text';

const tones = {
  info: { box: 'bg-info-100', text: 'text-info-800', icon: 'text-info-700' },
  warning: { box: 'bg-warning-100', text: 'text-warning-800', icon: 'text-warning-700' },
  error: { box: 'bg-error-100', text: 'text-error-800', icon: 'text-error-700' },
  success: { box: 'bg-success-100', text: 'text-success-800', icon: 'text-success-700' },
  secondary: { box: 'bg-secondary-100', text: 'text-secondary-800', icon: 'text-secondary-700' },
  neutral: { box: 'bg-background-200', text: 'text-typography-700', icon: 'text-typography-600' },
  /** For what is finished and needs no attention: it has no box. */
  finished: { box: 'px-0', text: 'font-sans text-typography-600', icon: 'text-success-600' },
};
export type BadgeTone = keyof typeof tones;

const sizes = { sm: { box: 'h-6 px-2', text: 'text-xs' }, xs: { box: 'h-5 px-1.5', text: 'text-2xs' } };
export type BadgeSize = keyof typeof sizes;

type Props = {
  tone: BadgeTone;
  icon?: IconComponent;
  /** Something is under way: a spinner takes the icon's place. */
  isBusy?: boolean;
  size?: BadgeSize;
  /** An icon after the words, such as the arrow of a menu. */
  end?: IconComponent;
  /** Where the row has no room for the words, only the icon is shown. */
  canShrink?: boolean;
  children: ReactNode;
  className?: string;
  testID?: string;
};

/** A state that the system determines. Labels that people define, with colours of their own, are `LabelChip`s. */
export function Badge({
  tone,
  icon,
  isBusy = false,
  size = 'sm',
  end,
  canShrink = false,
  children,
  className,
  testID,
}: Props) {
  const sign = isBusy ? (
    <View className="size-3.5 items-center justify-center">
      {/* React Native's spinner has only two sizes on phones, and both are larger. */}
      <ActivityIndicator aria-hidden size="small" colorClassName="accent-typography-600" className="scale-50" />
    </View>
  ) : (
    icon && <Icon as={icon} className={mergeClasses('size-3.5', tones[tone].icon)} />
  );
  const words = (
    <>
      <Text numberOfLines={1} className={mergeClasses('shrink font-medium', sizes[size].text, tones[tone].text)}>
        {children}
      </Text>
      {end && (
        <View className="opacity-70">
          <Icon as={end} className={mergeClasses('size-3.5', tones[tone].icon)} />
        </View>
      )}
    </>
  );
  const look = mergeClasses('flex-row items-center gap-1 rounded-full', sizes[size].box, tones[tone].box, className);
  if (!canShrink) {
    return (
      <View testID={testID} className={look}>
        {sign}
        {words}
      </View>
    );
  }
  const hasBox = tone !== 'finished';
  return (
    <View testID={testID} className="h-6 min-w-0 shrink flex-row">
      <View className={mergeClasses(look, 'z-10 h-6', hasBox && 'px-1.75')}>{sign}</View>
      {/* The words begin beneath the icon's disc. Without room, they wrap to a second line, which is clipped. */}
      <View className={mergeClasses('h-6 min-w-0 shrink flex-row flex-wrap overflow-hidden', hasBox && '-ms-3.5')}>
        <View className="h-6 w-px" />
        <View className={mergeClasses(look, 'h-6 rounded-s-none', hasBox ? 'ps-3' : 'ps-1')}>{words}</View>
      </View>
    </View>
  );
}
