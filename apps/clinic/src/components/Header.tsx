import { useRouter } from 'expo-router';
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import X from 'lucide-react-native/icons/x';
import type { ComponentType, ReactNode } from 'react';
import { Image, type ImageSourcePropType, type TextProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import type { HeaderClose } from './HeaderCloseContext';
import { Icon, type IconComponent } from './Icon';
import { IconButton } from './IconButton';
import { useIsMiniAppHosted } from './miniApps/miniAppHeader';
import { Text } from './Text';
import { useIsMobile } from './viewport';

export type HeaderProps = {
  title: string;
  /** A second, quieter line. */
  subtitle?: string;
  titleTextComponent?: ComponentType<TextProps>;
  /** Title and subtitle wrap instead of being cut, because they stand nowhere else. */
  hasWholeTitle?: boolean;
  /** Shown right after the title. */
  afterTitle?: ReactNode;
  /** A round picture before the title, or else an icon in a tinted disc. */
  media?: ImageSourcePropType;
  mediaIcon?: IconComponent;
  /** An avatar, in place of `media`. */
  face?: ReactNode;
  /** Controls at the end of the bar. */
  headerRight?: (state: { canGoBack: boolean }) => ReactNode;
  /** Casts a shadow on what scrolls beneath. */
  elevated?: boolean;
  /** How a screen that lies over others is closed; narrow windows show no such control. */
  close?: HeaderClose;
  /** Draws the close control; null leaves it out. */
  headerClose?: ((close: { title?: string; onClose: () => void }) => ReactNode) | null;
};

type Props = HeaderProps & {
  /** What the back button does; without it there is none. */
  onBack?: (() => void) | null;
  /** Further props of the title's text. */
  titleProps?: object;
};

export const defaultHeaderClose = ({ onClose }: { title?: string; onClose: () => void }) => (
  <IconButton icon={X} label="إغلاق" testID="modal-close-button" onPress={onClose} className="-me-3" />
);

/** The bar above a screen. */
export function Header({
  title,
  subtitle,
  titleTextComponent: Title = Text,
  hasWholeTitle = false,
  titleProps,
  afterTitle,
  media,
  mediaIcon,
  face,
  headerRight,
  elevated = false,
  onBack,
  close,
  headerClose = defaultHeaderClose,
}: Props) {
  const router = useRouter();
  const isMobile = useIsMobile();
  const isNarrow = useIsMiniAppHosted() || isMobile;
  const canClose = close && !isMobile && (close.canClose ?? router.canDismiss());
  const leave = () => (close && !router.canDismiss() ? router.replace(close.href) : router.dismiss());
  const pictureSize = subtitle ? 'size-10' : 'size-8';
  return (
    <View
      testID="screen-header"
      className={mergeClasses(
        'min-h-14 flex-row items-center gap-1 px-edge',
        elevated && 'z-[1] border-outline-100 border-b bg-background-0 shadow-sm',
      )}
    >
      {onBack && (
        <IconButton icon={ChevronRight} label="رجوع" testID="header-back-button" onPress={onBack} className="-ms-3" />
      )}
      {media ? (
        <Image source={media} aria-hidden className={mergeClasses('me-2 rounded-full', pictureSize)} />
      ) : (
        mediaIcon && (
          <View className={mergeClasses('me-2 items-center justify-center rounded-full bg-primary-100', pictureSize)}>
            <Icon as={mediaIcon} className="size-5 text-primary-700" />
          </View>
        )
      )}
      {face && <View className="me-2">{face}</View>}
      <View className={hasWholeTitle ? 'shrink py-2' : 'shrink'}>
        <Title
          role="heading"
          numberOfLines={hasWholeTitle ? undefined : 1}
          className={mergeClasses(
            'rounded-xs font-semibold',
            subtitle ? 'text-base' : isNarrow ? 'text-lg' : 'text-xl',
          )}
          {...titleProps}
        >
          {title}
        </Title>
        {subtitle && (
          <Text numberOfLines={hasWholeTitle ? undefined : 1} className="text-typography-500 text-xs">
            {subtitle}
          </Text>
        )}
      </View>
      {afterTitle && <View className="shrink-0 ps-1">{afterTitle}</View>}
      <View className="flex-1" />
      {headerRight && (
        <View className="shrink-0 flex-row items-center">{headerRight({ canGoBack: Boolean(onBack) })}</View>
      )}
      {canClose && headerClose?.({ title: close.title, onClose: close.onClose ?? leave })}
    </View>
  );
}
